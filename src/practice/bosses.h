// Which monsters are bosses.
#pragma once
#include "base/tables.h"

inline bool isBoss(int monster) {  // a row of the monster table
  constexpr int boss = 2;
  return mydb_monster_tbl[monster]["Type"] == boss;
}
