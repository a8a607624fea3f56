// The hero's bag, and the windows for using, selling, splitting and composing its items.
#pragma once
#include <cstdint>

#include <optional>
#include <vector>

#include "engine/geometry.h"
#include "engine/ref.h"

struct WearPlace;

enum BagTab { allItems = 1, goods, gear, fragments, treasures, buyBack };
NodeRef UI_BagAll(int tab = allItems);
void CloseUI_BagAll();
bool GetVisibleUI_BagAll();
bool g_GetBagSellStatus();             // whether the bag is in selling mode
bool canComposeFragments();            // whether the hero has enough fragments for at least one item
NodeRef UI_BagCell_Buy(int kind = 1);  // offers more slots for the bag (1) or the warehouse (2)

NodeRef UI_WareHouse();
// Lists the equipment in the bag that fits a position, or one of its treasure cells, the strongest first. Returns nothing if
// there is none.
NodeRef UI_ChangeEquipBag(const WearPlace&, int treasureCell = 0);
NodeRef UI_BagItem_RecommendAll();     // lists the items in the bag that have an effect now
NodeRef UI_ItemUseTips();              // offers new items that can be used at once; returns nothing if there are none
bool get_bReminder();                  // whether the player has switched these offers off
NodeRef UI_OptionBox1(int boxBaseId);  // lets the player choose an item out of a box

// Lets the player choose the potion that the hero drinks automatically. `kind` is a PotionKind (state/potions.h).
NodeRef UI_ChoseDrug(int kind);

NodeRef UI_ItemCompound(std::int64_t id);  // makes a better item out of several of one stack
NodeRef UI_BagItem_Sell(std::int64_t id);  // asks before a stack is sold
NodeRef UI_BagItem_Use(std::int64_t id);   // asks how many are used
NodeRef UI_ItemSplit(std::int64_t id);     // asks how many are moved to a new stack

// Lets item icons fly across the screen, all at the same time and in a straight line. Positions are screen coordinates.
struct FlyItemEntry {
  int nID = 0;  // row of the item tables
  std::optional<double> nNum;
  float nPosX = 0, nPosY = 0;
  float fScale = 1;
};
void g_ItemFlyToBag(const std::vector<FlyItemEntry>&, float seconds = 1);
void g_ItemFlyTarPos(const std::vector<FlyItemEntry>&, Vec2 target, float seconds = 1, bool blockTouch = false);
// Likewise, but the icons fly one after the other, and each one fades out at the target. Returns how many seconds this takes.
float g_ItemFlyTarPosEx(const std::vector<FlyItemEntry>&, Vec2 target, bool blockTouch = false);
