// What characters have made grow (state/growing.h), and the answers to those who want more of it.
#pragma once
#include <map>
#include <vector>

#include "practice/player.h"
#include "practice/refusals.h"
#include "state/growing.h"

std::map<int, int>& levelsOf(Player&,
                             const Growing&);  // by place; what else a feature notes stands behind them
std::vector<Cost> costsOf(Player&, const Growing&, int place);  // of the next step; none at the top
Refusal pay(Player&, const std::vector<Cost>&);
Refusal raise(Player&, const Growing&, int place);  // where he can pay for it
// Takes him nearer to the next level, so many times over, and there once he has gathered enough.
Refusal attempt(Player&, const Growing&, int times = 1);
void startGrowing(Player&, const Growing&, const std::map<int, int>& ofAVeteran);  // the others begin with nothing
void tellGrown(Player&, const Growing&, Refusal = Refusal::none);
Attributes grownOf(const PracticeCharacter&);  // all that it gives him
inline constexpr char treasureBonds[] = "66";  // among what has grown
struct BondReached {
  int level = 1, lit = 0;
};
BondReached bondIn(const std::map<int, int>& kept, int bond);
Attributes ofBonds(const PracticeCharacter&);  // what they add to all the rest
std::int64_t powerOfBonds(const PracticeCharacter&);
void earnMerit(Player&, std::int64_t more);    // towards his next rank
inline constexpr char washedPositions[] = "13";  // attributes by chance, among what has grown
