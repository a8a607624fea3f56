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

struct Wardrobe {
  std::map<int, int> tiers;  // of the looks that he owns, by the item of each; 0: not activated
  bool IsHasMountOrWing(int itemId) const { return tiers.contains(itemId); }
  int tierOf(int itemId) const;
};
inline PerLogin<Wardrobe> WardrobeInfo;
inline Event<> wardrobeChanged;

int slotOf(const TableRow& look);  // of the appearance, where it is shown

void showLook(int itemId);  // or takes it off, when he shows it
void send_msg_19_20(int type, int sourceItemId,
                    int targetItemId);  // the source looks like the target; 0: like itself
