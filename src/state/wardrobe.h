// The looks that the hero has collected. Those he shows stand in his record: Yigui, by slots of the
// appearance.
#pragma once
#include <map>

#include "base/event.h"
#include "base/per_login.h"
#include "base/tables.h"

inline const Table mydb_yigui_tbl{"yigui"}, mydb_yiguishengji_tbl{"yiguishengji"},
    mydb_yiguitaozhuang_tbl{"yiguitaozhuang"}, mydb_wanxiangwuxing_tbl{"wanxiangwuxing"};
inline const TableIndex yigui_tbl_index{mydb_yigui_tbl, {"物品ID"}};
inline const TableIndex yiguitaozhuang_table_index{mydb_yiguitaozhuang_tbl, {"套装ID", "件数", "阶"}};

enum YiguiType { YG_FASHION = 3, YG_WING = 4, YGT_SHENWU = 5, YG_WHOLE = 7 };
constexpr int wholeLooks = 8;  // their category, which is no slot

struct Wardrobe {
  std::map<int, int> tiers;  // of the looks that he owns, by the item of each; 0: not activated
  std::map<int, int> worn;  // the item of each slot, which may look like another one
  bool shenwushowgold = false;  // the divine weapon that he shows glows
  bool IsHasMountOrWing(int itemId) const { return tiers.contains(itemId); }
  int tierOf(int itemId) const;
};
bool hasTier(int itemId, int tier);  // whether the look can reach this tier; beyond the first only as part of a suit
inline PerLogin<Wardrobe> WardrobeInfo;
inline Event<> wardrobeChanged;
inline Event<int, int> lookCollected;  // its item and its tier, while the hero is in the game

// The growing fashion (state/companions.h) has a look as well. Behind its level stands what the hero shows of it: one of
// its levels, or else a row of the wardrobe's table.
constexpr int shownFashion = 3, shownLook = 4;

int slotOf(const TableRow& look);  // of the appearance, where it is shown

void showLook(int itemId, bool wears);  // or takes it off
void send_msg_19_20(int type, int sourceItemId,
                    int targetItemId);  // the source looks like the target; 0: like itself
