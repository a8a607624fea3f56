// What goes by the hero's level.
#pragma once
#include "practice/changes.h"

// Tells what depends on it whenever it has changed while he plays.
template <class Tell>
void eachLevel(Player& player, Tell tell) {
  tellWhenever(player, [&player] { return player.character.level; }, tell);
}
