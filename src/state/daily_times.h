// What the hero can do a number of times each day. How often he has used a feature, the function gate knows.
#pragma once
#include <cstdint>
#include <map>
#include <string_view>

#include "base/event.h"
#include "base/per_login.h"

// By his VIP level. The server counts under the same numbers.
enum class VIP_RIGHT {
  VR_FLYING = 1,
  VR_HERO_TIME,      // elite stages
  VR_HERO_BUYTIME,   // more of them for ingots
  VR_TTTCOPY6_TIME,  // resets of the tower
  VR_LZBUY_TIME,     // bought entries of the dungeon of long streaks
  VR_SPTIME,         // bought stamina
};

struct RightTimes {
  int nInsTimes = 0;  // today
  int nMaxTimes = 0;  // below 0: without limit, as flights may be
  bool usedUp() const { return nMaxTimes >= 0 && nInsTimes >= nMaxTimes; }
};
inline PerLogin<std::map<VIP_RIGHT, RightTimes>> VIP_RightTimes;
inline Event<> dailyTimesChanged;

// What the day's first, second... purchase costs, by its column of the price table. Those beyond its last price cost as
// much as that; the table may go on for the sake of other columns.
std::int64_t purchasePrice(int purchase, std::string_view column);
