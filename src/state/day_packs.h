// Daily packs that are sold for real money.
#pragma once
#include <map>

#include "base/event.h"
#include "base/per_login.h"
#include "base/tables.h"

inline const Table mydb_xianshizhigou_tbl{"xianshizhigou"};

struct DayPacks {
  struct Count {
    int buynum = 0, gotnum = 0;  // packs paid for, and packs claimed
  };
  int dayindex = 0, prizetype = 0;  // together they select today's packs in the table
  std::map<int, Count> infos;       // by tier
};
inline PerLogin<DayPacks> LimitTreasureInfo;
inline Event<> dayPacksChanged;

void send_msg_28_125(int tier);  // claims a pack that has been paid for
