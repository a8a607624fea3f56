// What the hero can do a number of times each day. How often he has used a feature, the function gate knows.
#pragma once
#include <map>

#include "base/per_login.h"

// By his VIP level. The server counts under the same numbers.
enum class VIP_RIGHT { VR_FLYING = 1 };

struct RightTimes {
  int nInsTimes = 0;  // today
  int nMaxTimes = 0;  // below 0: without limit
  bool usedUp() const { return nMaxTimes >= 0 && nInsTimes >= nMaxTimes; }
};
inline PerLogin<std::map<VIP_RIGHT, RightTimes>> VIP_RightTimes;
