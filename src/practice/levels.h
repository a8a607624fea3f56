// Tells what depends on the hero's level whenever that has changed while he plays.
#pragma once
#include <utility>

#include "practice/player.h"

template <class Tell>
void eachLevel(Player& player, Tell tell) {
  player.every(1, [&player, tell, level = player.character.level]() mutable {
    if (std::exchange(level, player.character.level) != player.character.level) tell();
  });
}
