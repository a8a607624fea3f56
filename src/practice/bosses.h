// Which monsters are bosses.
#pragma once
#include "base/tables.h"
#include "state/bosses.h"

inline bool isBoss(int monster) {  // a row of the monster table
  constexpr int boss = 2;
  return mydb_monster_tbl[monster]["Type"] == boss;
}

// Returns how many seconds a slain boss stays away. Bosses would otherwise bring more than any hunt. Personal ones stay away longest:
// once outgrown, they fall at a tap.
inline int restOf(int boss) { return bossKind(boss) == personalBoss ? 1800 : 600; }
