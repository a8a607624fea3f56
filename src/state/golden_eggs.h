// Golden eggs: the player smashes one egg in each tier, and claims one of the prizes.
#pragma once
#include <map>

#include "base/event.h"
#include "base/per_login.h"
#include "base/request_end.h"
#include "base/tables.h"
#include "state/wins.h"

inline const Table mydb_egg_tbl{"egg"};

struct GoldenEggs {
  struct Tier {
    int smashed = 0;  // the place of the smashed egg, from 1; 0: none
    WonItem prize;
  };
  std::map<int, Tier> tiers;
  int current = 0;  // the tier whose eggs can be smashed; 0: not told yet
};
inline PerLogin<GoldenEggs> goldenEggs;
inline Event<> goldenEggsTold;
inline Event<WonItem> eggSmashed;
Sent send_msg_2_124(int tier, int place);  // smashes an egg; here, places count from 0
void send_msg_2_126(int tier);             // claims the prize of a tier; the prizes of the others are lost
