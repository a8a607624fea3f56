// The hero's mount, as he rides or walks. How it grows stands in companions.h.
#pragma once
#include <optional>

#include "base/per_login.h"

struct MountRecord {
  std::optional<int> getMountsId() const;  // its grade; nothing while he has none
};
inline PerLogin<MountRecord> MountsInfo;

void g_AtcionUpDownHorse();  // mounts, or dismounts
