// Which monsters are bosses.
#pragma once
#include "base/tables.h"
#include "base/text.h"
#include "state/bosses.h"

inline bool isBoss(int monster) {  // a row of the monster table
  constexpr int boss = 2;
  return mydb_monster_tbl[monster]["Type"] == boss;
}

// Returns the boss of this name that fights in stages; 0: none. Bosses of stages live on no map.
inline int bossOfStages(std::string_view name) {
  for (const TableRow monster : mydb_monster_tbl)
    if (!monster["MapID"] && isBoss(monster.key()) && shownName(monster["MonsterName"]) == name) return monster.key();
  return 0;
}

// Returns how many seconds a slain boss stays away. Bosses would otherwise bring more than any hunt. Personal ones stay away longest:
// once outgrown, they fall at a tap.
inline int restOf(int boss) { return bossKind(boss) == personalBoss ? 1800 : 600; }
