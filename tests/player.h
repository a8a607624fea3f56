// The player as the practice world's server sees him.
#pragma once
#include "practice/player.h"

inline Player* player = nullptr;
inline const Feature watching{[](Player& entering) { player = &entering; }};
