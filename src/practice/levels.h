// What goes by the hero's level.
#pragma once
#include <algorithm>
#include <utility>

#include "practice/changes.h"

// For which fights are made. Who comes rich is of this level; a beginner has his share of that hero's strength.
inline constexpr double grownUp = 85;
inline double shareOfStrength(int level) { return std::min(level / grownUp, 1.); }

// His life and mana, without what he wears, go on growing where a veteran's don't.
inline double growthOf(const PracticeCharacter& character) {
  return character.veteran ? shareOfStrength(character.level) : character.level / grownUp;
}
inline int manaOf(const PracticeCharacter& character) {
  return static_cast<int>(31'200 * (character.veteran ? 1 : growthOf(character)));
}

// Tells what depends on it whenever it has changed while he plays.
template <class Tell>
void eachLevel(Player& player, Tell tell) {
  tellWhenever(player, [&player] { return player.character.level; }, tell);
}
