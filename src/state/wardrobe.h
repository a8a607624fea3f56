// The looks that the hero has collected. Those that he shows are in his record (Yigui), by slots of the appearance.
#pragma once
#include <map>
#include <vector>

#include "base/event.h"
#include "base/per_login.h"
#include "base/tables.h"

inline const Table mydb_yigui_tbl{"yigui"}, mydb_yiguishengji_tbl{"yiguishengji"}, mydb_yiguitaozhuang_tbl{"yiguitaozhuang"},
    mydb_wanxiangwuxing_tbl{"wanxiangwuxing"};
inline const TableIndex yigui_tbl_index{mydb_yigui_tbl, {"物品ID"}};
inline const TableIndex yiguitaozhuang_table_index{mydb_yiguitaozhuang_tbl, {"套装ID", "件数", "阶"}};

enum YiguiType { YG_FASHION = 3, YG_WING = 4, YGT_SHENWU = 5, YG_WHOLE = 7 };
constexpr int wholeLooks = 8;  // the category of looks for the whole body; their slot is YG_WHOLE

struct Wardrobe {
  std::map<int, int> tiers;     // of the hero's looks, by the look's item; 0: not activated
  std::map<int, int> worn;      // the look's item, by slot; it may look like another item
  bool shenwushowgold = false;  // the divine weapon glows
  bool IsHasMountOrWing(int itemId) const { return tiers.contains(itemId); }
  int tierOf(int itemId) const;
};
bool hasTier(int itemId, int tier);  // whether the look can reach this tier; beyond the first only as part of a suit

// Up to four looks form a suit. Two of them give a bonus and four give another.
std::vector<int> looksOfSuit(int suit);  // the looks' items
int highestTierOfSuit(int suit);
// The tier of the bonus for so many looks: the lowest one among the best looks. 0: no bonus.
int tierOfSuit(int suit, int pieces, const std::map<int, int>& tiersOfLooks);

inline PerLogin<Wardrobe> WardrobeInfo;
inline Event<> wardrobeChanged;
inline Event<int, int> lookCollected;  // its item and its tier, while the hero is in the game

// Keys in the levels of the growing fashion (state/companions.h): the level whose look the hero shows, or a row of `yigui` that
// he shows instead.
constexpr int shownFashion = 3, shownLook = 4;

int slotOf(const TableRow& look);  // the slot of the appearance in which it is shown

void showLook(int itemId, bool wears);  // puts a look on, or takes it off
// Lets the source look like the target; 0: like itself again.
void send_msg_19_20(int type, int sourceItemId, int targetItemId);
