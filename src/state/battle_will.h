// Battle will, which heroes with peak levels gather in fights. With enough of it, a special skill awakens the hero, and what he
// gathers then raises the awakening from stage to stage.
#pragma once
#include "base/event.h"
#include "base/per_login.h"

struct BattleWill {
  int zhanyiVal = 0, zhanyiAngerVal = 0;  // the will during an awakening, and the will gathered for the next one
  bool awake = false;
  bool bZhanyiEff = false;           // whether the skill can be cast
  int stageStarts(int stage) const;  // the zhanyiVal at which a stage, 1 to 3, begins
  int full() const;                  // the highest zhanyiAngerVal
};
inline PerLogin<BattleWill> battleWill;
inline Event<> battleWillChanged;

void useBattleWill();  // casts the skill, or asks the server for the present state
