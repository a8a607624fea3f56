// Windows about an item: what it is, where the hero can get it, and what he can do with it.
#pragma once
#include <functional>
#include <string>
#include <vector>

#include "engine/ref.h"

struct GodSuit;
struct ItemRecord;

NodeRef UI_BagItem_GainAll(int baseId);                // an item of the tables, which the hero doesn't need to have
NodeRef UI_BagItem_GainAllBysItem(const ItemRecord&);  // an item of the hero's, with buttons to use it
NodeRef UI_BagItem_GainAll(const GodSuit&);            // a god suit of the hero's, with a button to destroy it
void CloseUI_BagItem_GainAll();
int g_getNowSelectItemId();  // the row of the item that the window shows; 0: the window isn't open
// The window for equipment, with its attributes.
NodeRef UI_baseEquipMain(int baseId);
NodeRef UI_equipMain(const ItemRecord&);
// For equipment that is being traded: the window has a single button with this name, and closes before it calls `act`.
struct ItemDeal {
  std::string name;
  std::function<void()> act;
};
NodeRef UI_equipMain(const ItemRecord&, ItemDeal);

// Lists the stages that drop the item, beside the item window. Stages are given by their instances.
NodeRef UI_BagItem_GainWay(const std::vector<int>& instances);
void CloseUI_BagItem_GainWay();
