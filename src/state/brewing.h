// The hero's brewery.
#pragma once
#include "base/per_login.h"

struct BrewingRecord {
  int active = 0;  // 1: he has one
};
inline PerLogin<BrewingRecord> MakeWineInfo;
