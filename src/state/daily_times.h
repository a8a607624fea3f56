// Things that the hero can do a limited number of times each day. state/function_gate.h tells how often he has used a feature.
#pragma once
#include <cstdint>
#include <map>
#include <string_view>

#include "base/event.h"
#include "base/per_login.h"

// Rights whose number depends on the hero's VIP level. The server uses the same numbers.
enum class VIP_RIGHT {
  VR_FLYING = 1,
  VR_HERO_TIME,      // elite stages
  VR_HERO_BUYTIME,   // elite stages bought for ingots
  VR_TTTCOPY6_TIME,  // resets of the tower
  VR_LZBUY_TIME,     // entries of the streak dungeon bought for ingots
  VR_SPTIME,         // bought stamina
};

struct RightTimes {
  int nInsTimes = 0;  // used today
  int nMaxTimes = 0;  // below 0: no limit, which is possible for flights
  bool usedUp() const { return nMaxTimes >= 0 && nInsTimes >= nMaxTimes; }
};
inline PerLogin<std::map<VIP_RIGHT, RightTimes>> VIP_RightTimes;
inline Event<> dailyTimesChanged;

// The price of the day's first, second... purchase, from this column of the price table. After the column's last price, all
// purchases cost as much as that one.
std::int64_t purchasePrice(int purchase, std::string_view column);
