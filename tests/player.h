// The player whom the practice world's server serves. Tests use it to send messages and to change the character.
#pragma once
#include "practice/player.h"

inline Player* player = nullptr;
inline const Feature watching{[](Player& entering) { player = &entering; }};
