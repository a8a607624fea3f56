// Which monsters are bosses, and what they bring.
#pragma once
#include <vector>

#include "base/tables.h"
#include "practice/belongings.h"

inline bool isBoss(int monster) {  // a row of the monster table
  constexpr int boss = 2;
  return mydb_monster_tbl[monster]["Type"] == boss;
}

// What a monster of this level brings its slayer, and how many seconds a slain boss stays away.
int experienceOf(const Player&, int monster, int level);
std::vector<Stack> leavingsOf(const Player&, int boss, int level);
int restOf(int boss);
