// The martial contest: two sides fight, and each has a crystal to defend.
#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "base/event.h"
#include "base/per_login.h"

struct MartialContestRecord {
  double beginsAt = 0;        // run time; until then, both sides prepare
  std::int64_t opentime = 0;  // when the event opened, by the server's clock
  struct Fighter {
    std::string name;
    int kill = 0;
    int zone = 0;  // 1 blue, else red
  };
  std::vector<Fighter> info;  // the best first
  int mykill = 0;
  struct Side {
    std::int64_t HP = 1, maxHP = 1;
    int point = 1;
  } blue, red;
};
inline PerLogin<MartialContestRecord> martialContest;
inline Event<> martialContestChanged;
inline Event<bool, std::string> martialContestOver;  // whether the hero's side has won, and the prize
