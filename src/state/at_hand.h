// Which of the hero's items he can use, spend and wear now.
#pragma once
#include "state/items.h"

bool isAtHand(const ItemRecord&);    // whether it can be used and worn: it is neither on his stall nor expired
bool isMaterial(const ItemRecord&);  // whether it can also be used up and given away: it isn't awakened either

bool canWear(int baseId);  // whether the hero's class and levels allow it

// Whether the hero already wears the same kind of treasure in another cell (0: its own position). It can't be worn twice.
bool wearsInAnotherCell(const ItemRecord& treasure, int cell = 0);
bool wearBest(int position, LocationType = LocationType::EQUIP);  // puts on the best item of the bag; false: there is none
