// What the floors of the endless abyss bring.
#pragma once
#include <vector>

#include "practice/belongings.h"

std::vector<Stack> abyssReward(int floor, bool inTime, int job);
