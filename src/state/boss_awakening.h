// Boss awakening: conditions give points, and so many points wake a boss.
#pragma once
#include <cstdint>
#include <map>
#include <set>

#include "base/event.h"
#include "base/per_login.h"

struct BossAwakenRecord {
  bool known = false;  // the server has told it
  int totalpoint = 0;
  std::set<int> dead;  // bosses, from 1
  struct Condition {
    int curindex = 0;  // tiers completed
    std::int64_t val = 0;
  };
  std::map<int, Condition> conditions;  // by type
};
inline PerLogin<BossAwakenRecord> bossAwakening;
inline Event<> bossAwakeningChanged;

void send_msg_28_122();  // how does it stand?
