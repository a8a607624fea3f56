// How much the practice world gives. The measure is what a minute of hunting brings at the hero's level: see "Income" in
// res/README.md.
#pragma once
#include <algorithm>

#include "practice/today.h"

// Everything that money buys is for sale from this level on. Income doesn't rise any further either, so that prices and gifts
// mean as much on the last evening as then.
constexpr int lastPrices = 85;
constexpr int levelOfIncome(int level) { return std::min(level, lastPrices); }

// The ingots that the hero has had from other players today, in red packets or at the stall; and what they still have to give.
inline int& hadFromOthers(PracticeCharacter& character) { return doneToday(character, "ingots of others")[0]; }
inline int leftFromOthers(PracticeCharacter& character) {
  constexpr int perDay = 300;
  return std::max(0, perDay - hadFromOthers(character));
}
