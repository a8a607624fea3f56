// Packs of the day, sold for real money.
#pragma once
#include <map>

#include "base/event.h"
#include "base/per_login.h"
#include "base/tables.h"

inline const Table mydb_xianshizhigou_tbl{"xianshizhigou"};

struct DayPacks {
  struct Count {
    int buynum = 0, gotnum = 0;  // paid, and claimed
  };
  int dayindex = 0, prizetype = 0;  // which packs are today's
  std::map<int, Count> infos;       // by tier
};
inline PerLogin<DayPacks> LimitTreasureInfo;
inline Event<> dayPacksChanged;

void send_msg_28_125(int tier);  // claims what has been paid
