// Recharge badges, which some features take in place of ingots.
#pragma once
#include "practice/player.h"

inline Refusal chargeBadges(Player& player, int count) {
  int& badges = player.character.badges;
  if (badges < count) return Refusal::itemsShort;
  logic::HeroRecord changed;
  changed.set_nowbadge(badges -= count);
  player.alters(changed);
  return Refusal::none;
}
