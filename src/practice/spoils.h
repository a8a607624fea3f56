// What monsters bring their slayers.
#pragma once
#include <vector>

#include "practice/belongings.h"

int experienceOf(const Player&, int monster, int level);
std::vector<Stack> leavingsOf(const Player&, int boss, int level);
