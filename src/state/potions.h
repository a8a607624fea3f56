// Potions that the hero drinks by himself. The player chooses one of each kind, or none; the choice is kept on his device.
#pragma once
#include <array>

#include "base/per_login.h"
#include "base/tables.h"

struct ItemRecord;
enum PotionKind { slowLife = 1, slowMana, instantLife, instantMana };
inline constexpr std::array potionKinds{slowLife, slowMana, instantLife, instantMana};

int chosenPotion(PotionKind);  // an item's row, 0 none
void choosePotion(PotionKind, int baseId);
bool servesAs(PotionKind, int baseId);  // and the hero's level allows it
bool canDrink(const ItemRecord&);  // now: it hasn't expired, isn't for sale, and his level allows it
