// Potions that the hero drinks automatically. The player chooses one of each kind, or none; the choice is kept on his device.
#pragma once
#include <array>

#include "base/tables.h"
#include "engine/timer.h"
#include "state/per_sign_in.h"

struct ItemRecord;
enum PotionKind { slowLife = 1, slowMana, instantLife, instantMana };
inline constexpr std::array potionKinds{slowLife, slowMana, instantLife, instantMana};

int chosenPotion(PotionKind);  // the item's row; 0: none
void choosePotion(PotionKind, int baseId);
bool servesAs(PotionKind, int baseId);  // whether it is a potion of this kind that the hero's level allows
bool canDrink(const ItemRecord&);       // whether it isn't expired nor on the stall, and the hero's level allows it

// Quick potions have a button of their own. After the hero has drunk one, automatically or not, all of them rest for a while.
bool isQuickPotion(int baseId);
struct PotionRest {
  double until = 0, length = 0;  // `until` in run time, `length` in seconds
  double left() const { return until - runTime(); }
};
inline PerSignIn<PotionRest> quickPotionRest;
