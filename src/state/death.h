// The hero's death and revival.
#pragma once
#include <cstdint>
#include <string>

#include "base/event.h"
#include "base/request_end.h"

struct DeathRecord {
  std::string szKillName;
  std::int64_t only_id = 0;  // the player who has slain him; 0: a monster
  std::int64_t timeDie = 0;  // seconds since 1970
};
// The second argument is the map's mark. On maps with MapMark::quickRevival the hero has little time to choose, and revives on
// the spot.
inline Event<DeathRecord, int> heroDied;

inline Event<int> heroRevivesSoon;  // the hero revives by himself after this many seconds

enum class ReviveAt { place = 0, town = 1, revivePoint = 2 };
Sent SendMsg_7_9(ReviveAt);  // revives the hero
