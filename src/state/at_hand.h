// What the hero can do with his things now.
#pragma once
#include "state/items.h"

bool isAtHand(const ItemRecord&);    // neither on his stall nor expired: he can use and wear it
bool isMaterial(const ItemRecord&);  // nor has he awakened it: it can be used up and given away

// Nobody wears one treasure twice, in its place (0) and in a cell.
bool wearsInAnotherCell(const ItemRecord& treasure, int cell = 0);
bool hasBetterToWear();  // in his bag, than what he wears himself
bool wearBest(int position, LocationType = LocationType::EQUIP);  // of what lies in the bag; false: there is nothing
