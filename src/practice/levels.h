// What goes by the hero's level.
#pragma once
#include <algorithm>
#include <utility>

#include "practice/changes.h"

// Who comes rich is of the level for which fights are made; a beginner has his share of that hero's strength.
inline double shareOfStrength(int level) {
  constexpr int grownUp = 85;
  return std::min(level, grownUp) / double{grownUp};
}

// Tells what depends on it whenever it has changed while he plays.
template <class Tell>
void eachLevel(Player& player, Tell tell) {
  watch(player, [&player, tell, level = player.character.level]() mutable {
    if (std::exchange(level, player.character.level) != player.character.level) tell();
  });
}
