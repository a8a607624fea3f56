// The hero's brewery.
#pragma once
#include "base/per_login.h"

struct BrewingRecord {
  int active = 0;  // 1: he has one
};
inline PerLogin<BrewingRecord> MakeWineInfo;

// What he drinks of it in the drunken dream.
struct SevenSoulRecord {
  int curwinemax = 0, curdrunkval = 0;
};
inline PerLogin<SevenSoulRecord> SevenSoulInfo;
