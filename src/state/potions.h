// Potions that the hero drinks by himself. The player chooses one of each kind, or none; the choice is kept on his device.
#pragma once
#include <array>

#include "base/tables.h"
#include "engine/timer.h"
#include "state/per_sign_in.h"

struct ItemRecord;
enum PotionKind { slowLife = 1, slowMana, instantLife, instantMana };
inline constexpr std::array potionKinds{slowLife, slowMana, instantLife, instantMana};

int chosenPotion(PotionKind);  // an item's row, 0 none
void choosePotion(PotionKind, int baseId);
bool servesAs(PotionKind, int baseId);  // and the hero's level allows it
bool canDrink(const ItemRecord&);  // now: it hasn't expired, isn't for sale, and his level allows it

// Quick potions have a button of their own. After each of them all rest, whoever has had it drunk.
bool isQuickPotion(int baseId);
struct PotionRest {
  double until = 0, length = 0;  // the former in run time
  double left() const { return until - runTime(); }
};
inline PerSignIn<PotionRest> quickPotionRest;
