// The player's bag, and what he does with what lies in it.
#pragma once
#include <cstdint>

#include "engine/ref.h"

enum BagTab { allItems = 1, goods, equipment, fragments, treasures, buyBack };
NodeRef UI_BagAll(int tab = allItems);
void CloseUI_BagAll();
bool GetVisibleUI_BagAll();
bool g_GetBagSellStatus();  // its buttons sell
NodeRef UI_BagCell_Buy(int kind = 1);  // offers more slots for the bag (1) or the warehouse (2)

NodeRef UI_WareHouse();

NodeRef UI_BagItem_Sell(std::int64_t id);  // asks before a stack is sold
NodeRef UI_BagItem_Use(std::int64_t id);   // asks how many are used
NodeRef UI_ItemSplit(std::int64_t id);     // asks how many go onto a stack of their own
