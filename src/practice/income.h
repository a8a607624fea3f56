// How much the practice world gives. The measure is what a minute of hunting brings at the hero's level: see "Income" in
// res/README.md.
#pragma once
#include <algorithm>

#include "practice/today.h"

// Everything that money buys is for sale from this level on. Income doesn't rise any further either, so that prices and gifts
// mean as much on the last evening as then.
constexpr int lastPrices = 85;
constexpr int levelOfIncome(int level) { return std::min(level, lastPrices); }

// The ingots that the hero can have from other players in a day, in red packets or at the stall; what he has had today, and what
// they still have to give.
constexpr int ingotsOfOthers = 300;
inline int& hadFromOthers(PracticeCharacter& character) { return doneToday(character, "ingots of others")[0]; }
inline int leftFromOthers(PracticeCharacter& character) { return std::max(0, ingotsOfOthers - hadFromOthers(character)); }
