// The hero's mount.
#pragma once
#include <optional>

#include "base/per_login.h"

struct MountRecord {
  int grade = 0;  // 0: he has none
  std::optional<int> getMountsId() const { return grade ? std::optional(grade) : std::nullopt; }
};
inline PerLogin<MountRecord> MountsInfo;

void g_AtcionUpDownHorse();  // mounts, or dismounts
