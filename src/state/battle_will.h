// What a hero on his way to the peak gathers in a fight. When there is enough of it, a skill of its own turns it into
// an awakening, in which he grows stronger from stage to stage.
#pragma once
#include "base/event.h"
#include "base/per_login.h"

struct BattleWill {
  int zhanyiVal = 0, zhanyiAngerVal = 0;  // the first while he is awakened, the second on the way there
  bool awake = false;
  bool bZhanyiEff = false;  // the skill can be cast
  int stageStarts(int stage) const;  // from 1 to 3
  int full() const;                  // of zhanyiAngerVal
};
inline PerLogin<BattleWill> battleWill;
inline Event<> battleWillChanged;

void useBattleWill();  // casts the skill, or asks the server how far he is
