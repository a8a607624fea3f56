// Windows for a slot of an inscription page. `slotRow` is the slot's row in the table mingwen.
#pragma once
#include "engine/ref.h"

NodeRef UI_Inscription_Sel(int slotRow);        // embeds an item from the bag
NodeRef UI_Inscription_intensify(int slotRow);  // enhances the inscription in the slot
