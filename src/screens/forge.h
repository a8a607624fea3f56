// Making equipment stronger.
#pragma once
#include "engine/ref.h"

struct ItemRecord;

// On the position of an item, or on the first treasure that the hero wears. Nothing when he wears none.
NodeRef UI_RefineMain(const ItemRecord* item = nullptr);

NodeRef UI_RisingStar_Main();  // stars on the positions of his equipment
NodeRef UI_KingForge_Main();   // the king's equipment, and its special affixes

NodeRef UI_Melting_Main();        // the smelting furnace, the way to the others
NodeRef UI_ExtremeRefine_Main();  // extreme attributes
