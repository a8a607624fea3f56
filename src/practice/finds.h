// What players find at bosses, while hunting and at events. This has to match what item windows say about how to get an item.
#pragma once
#include <vector>

#include "practice/belongings.h"

enum class Way { bosses = 38, hunting = 101, events = 102 };  // as the table item_base names them in 产出途径

// Both return the items that suit the character's class and level.
std::vector<int> goodsOf(Way, const PracticeCharacter&);
std::vector<int> piecesOf(Way, const PracticeCharacter&);  // equipment

// Returns an item as it is found. Potions, materials and resources come in piles, which are larger for higher levels.
Stack pileOf(int item, Way, const PracticeCharacter&);

// Returns random finds, now and then a piece of equipment. Good things are rare, and cheap ones come in large numbers.
std::vector<Stack> findsOf(Way, const PracticeCharacter&, int count);

void rewardForEvent(Player&, std::vector<Stack> prizes);  // gives the prizes, and some random finds of events
