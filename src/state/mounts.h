// Riding the hero's mount. How the mount grows is in state/companions.h.
#pragma once
#include <optional>

#include "base/per_login.h"

struct MountRecord {
  std::optional<int> getMountsId() const;  // the mount's grade; empty if the hero has none
};
inline PerLogin<MountRecord> MountsInfo;

void g_AtcionUpDownHorse();  // mounts, or dismounts
