// The hero's death, and how he comes back.
#pragma once
#include <cstdint>
#include <string>

#include "base/event.h"
#include "base/request_end.h"

struct DeathRecord {
  std::string szKillName;
  std::int64_t only_id = 0;  // of the player who did it; 0 a monster
  std::int64_t timeDie = 0;  // in seconds since 1970
};
// With the map's mark: 14 where he has little time, and revives where he lies.
inline Event<DeathRecord, int> heroDied;

inline Event<int> heroRevivesSoon;  // by himself, after so many seconds

// Row of the table quanju: up to this level a hero revives where he lies at no cost.
inline constexpr int freeRevivalLevel = 61;

enum class ReviveAt { place = 0, town = 1, revivePoint = 2 };
Sent SendMsg_7_9(ReviveAt);  // lives again
