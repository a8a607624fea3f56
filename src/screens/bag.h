// The player's bag, and what he does with what lies in it.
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
bool g_GetBagSellStatus();  // its buttons sell
bool canComposeFragments();  // he has enough of some kind
NodeRef UI_BagCell_Buy(int kind = 1);  // offers more slots for the bag (1) or the warehouse (2)

NodeRef UI_WareHouse();
// What lies in the bag and can be worn at a place, or in one of its treasure cells, the strongest first. Nothing when
// there is none.
NodeRef UI_ChangeEquipBag(const WearPlace&, int treasureCell = 0);
NodeRef UI_BagItem_RecommendAll();  // all that can be used at once
NodeRef UI_ItemUseTips();  // new things that can be used at once; nothing when there are none
bool get_bReminder();      // the player doesn't want to be told of them
NodeRef UI_OptionBox1(int boxBaseId);  // the player chooses what he takes out of it

NodeRef UI_ChoseDrug(int kind);        // which potion he drinks by himself: a PotionKind (state/potions.h)

NodeRef UI_ItemCompound(std::int64_t id);  // makes something better out of several of a stack
NodeRef UI_BagItem_Sell(std::int64_t id);  // asks before a stack is sold
NodeRef UI_BagItem_Use(std::int64_t id);   // asks how many are used
NodeRef UI_ItemSplit(std::int64_t id);     // asks how many go onto a stack of their own

// Items that fly across the screen, all together in a straight line. Positions are those of the screen.
struct FlyItemEntry {
  int nID = 0;  // row of the item tables
  std::optional<double> nNum;
  float nPosX = 0, nPosY = 0;
  float fScale = 1;
};
void g_ItemFlyToBag(const std::vector<FlyItemEntry>&, float seconds = 1);
void g_ItemFlyTarPos(const std::vector<FlyItemEntry>&, Vec2 target, float seconds = 1, bool blockTouch = false);
// One after the other, and each vanishes there.
void g_ItemFlyTarPosEx(const std::vector<FlyItemEntry>&, Vec2 target, bool blockTouch = false);
