// What characters have made grow (state/growing.h), and the answers to those who want more of it.
#pragma once
#include <map>
#include <vector>

#include "practice/player.h"
#include "state/growing.h"

std::map<int, int>& levelsOf(Player&,
                             const Growing&);  // by place; what else a feature notes stands behind them
std::vector<Cost> costsOf(Player&, const Growing&, int place);  // of the next step; none at the top
bool pay(Player&, const std::vector<Cost>&);
bool raise(Player&, const Growing&, int place);  // where he can pay for it
void tellGrown(Player&, const Growing&, int refusal = 0);
Attributes grownOf(const PracticeCharacter&);  // all that it gives him
