// What is done with a slot of an inscription page; each is named by its row.
#pragma once
#include "engine/ref.h"

NodeRef UI_Inscription_Sel(int slotRow);        // puts something of the bag into it
NodeRef UI_Inscription_intensify(int slotRow);  // raises the inscription in it
