// Which monsters are bosses.
#pragma once
#include "base/tables.h"
#include "state/bosses.h"

inline bool isBoss(int monster) {  // a row of the monster table
  constexpr int boss = 2;
  return mydb_monster_tbl[monster]["Type"] == boss;
}

// Returns how many seconds a slain boss stays away. Bosses of the table boss, except those of the demon hall, stay away longer,
// since they would otherwise bring more than any hunt. Personal bosses stay away longest: once outgrown, they fall at a tap.
inline int restOf(int boss) {
  const int kind = bossKind(boss);
  if (kind == personalBoss) return 1800;
  return kind && kind != demonHallBoss ? 300 : 60;
}
