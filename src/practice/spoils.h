// What monsters bring their slayers.
#pragma once
#include <cstdint>
#include <vector>

#include "practice/belongings.h"

std::int64_t experienceOf(const Player&, int monster, int level);
int thingsOf(const Player&, double usual);  // how many things a monster leaves where so many are usual
std::int64_t goldOf(const Player&, std::int64_t usual);
std::vector<Stack> leavingsOf(const Player&, int boss, int level);
