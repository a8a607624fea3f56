// Buffs and debuffs of the roles in view.
#pragma once
#include <algorithm>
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
  bool isListed() const { return row()["是否在客户端显示|clientVisible"] == 1; }  // others only matter to the server
};

const std::vector<BuffRecord>& buffsOf(int roleId);
inline bool hasListedBuffs(int roleId) { return std::ranges::any_of(buffsOf(roleId), &BuffRecord::isListed); }
inline Event<> buffsChanged;
