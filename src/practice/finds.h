// What is found where players are sent for it: the window of an item names the ways to it, and there it is.
#pragma once
#include <vector>

#include "practice/belongings.h"

enum class Way { bosses = 38, hunting = 101, events = 102 };  // as the table item_base names them in 产出途径

// All that serves a hero of his class and level.
std::vector<int> goodsOf(Way, const PracticeCharacter&);
std::vector<int> piecesOf(Way, const PracticeCharacter&);  // to wear

// Any so many of them, now and then a piece. The better it is, the rarer; the cheaper, the more of it.
std::vector<Stack> findsOf(Way, const PracticeCharacter&, int count);

void rewardForEvent(Player&, std::vector<Stack> prizes);  // and with what else is found at events
