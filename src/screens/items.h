// What there is to know about an item, where it can be had, and what its owner can do with it.
#pragma once
#include <functional>
#include <string>
#include <vector>

#include "engine/ref.h"

struct GodSuit;
struct ItemRecord;

NodeRef UI_BagItem_GainAll(int baseId);  // of the tables
NodeRef UI_BagItem_GainAllBysItem(const ItemRecord&);  // its owner can do something with it there
NodeRef UI_BagItem_GainAll(const GodSuit&);            // one of the hero's, which he can destroy there
void CloseUI_BagItem_GainAll();
int g_getNowSelectItemId();  // the row of the item that the window shows; 0: it isn't open
// Equipment has a window of its own, with its attributes.
NodeRef UI_baseEquipMain(int baseId);
NodeRef UI_equipMain(const ItemRecord&);
// Of a piece that is to change hands: that is all that can be done with it there. The window has closed then.
struct ItemDeal {
  std::string name;
  std::function<void()> act;
};
NodeRef UI_equipMain(const ItemRecord&, ItemDeal);

// Beside the item window: the stages that drop the item, by their instances.
NodeRef UI_BagItem_GainWay(const std::vector<int>& instances);
void CloseUI_BagItem_GainWay();

// Buys some of a mall's goods on the spot.
NodeRef UI_QuickPurchase(int goodsId);
