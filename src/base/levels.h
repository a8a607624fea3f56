// Levels as players read them: each reincarnation starts from level 1 again.
#pragma once
#include <string>

struct ShownLevel {
  std::string text;  // "80", "1转5"
  int reincarnations = 0;
  int level = 0;  // since the last reincarnation
};

struct Reincarnations {
  ShownLevel getShowLv(int level) const;
};
inline constexpr Reincarnations ReincarnationInfo;
