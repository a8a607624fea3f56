// For features that depend on the hero's level.
#pragma once
#include "practice/changes.h"

// Calls `tell` whenever the level has changed.
template <class Tell>
void eachLevel(Player& player, Tell tell) {
  tellWhenever(player, [&player] { return player.character.level; }, tell);
}
