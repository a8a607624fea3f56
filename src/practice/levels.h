// Tells what depends on the hero's level whenever that has changed while he plays.
#pragma once
#include <utility>

#include "practice/changes.h"

template <class Tell>
void eachLevel(Player& player, Tell tell) {
  watch(player, [&player, tell, level = player.character.level]() mutable {
    if (std::exchange(level, player.character.level) != player.character.level) tell();
  });
}
