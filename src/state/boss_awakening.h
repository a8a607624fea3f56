// Boss awakening: fulfilled conditions give points, and points awaken bosses.
#pragma once
#include <cstdint>
#include <map>
#include <set>

#include "base/event.h"
#include "base/per_login.h"

struct BossAwakenRecord {
  bool known = false;  // whether the server has told the state
  int totalpoint = 0;
  std::set<int> dead;  // bosses that were slain, counted from 1
  struct Condition {
    int curindex = 0;  // completed tiers
    std::int64_t val = 0;
  };
  std::map<int, Condition> conditions;  // by type
};
inline PerLogin<BossAwakenRecord> bossAwakening;
inline Event<> bossAwakeningChanged;

void send_msg_28_122();  // asks for the state
