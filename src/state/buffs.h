// Buffs and debuffs of the roles in view.
#pragma once
#include <vector>

#include "base/event.h"
#include "base/tables.h"

inline const Table mydb_status_tbl{"status"};
inline const TableIndex state_table_index{mydb_status_tbl, {"状态ID|statusid", "状态等级|lev"}};

struct BuffRecord {
  int statusid = 0, lev = 0;
  double ends = 0;    // run time
  int showLevel = 0;  // above 0: listed before all others, in ascending order

  TableRow row() const { return state_table_index(statusid, lev); }
  bool lasts() const {  // whether it has no fixed end
    return row()["状态类型|nType"] == 0 || row()["持续时间|totalTime"] == -1;
  }
};

const std::vector<BuffRecord>& buffsOf(int roleId);
inline Event<> buffsChanged;
