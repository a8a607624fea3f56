// Decomposes items that the player doesn't need into materials, as the table `fenjie` says.
#pragma once
#include <map>
#include <vector>

#include "base/event.h"
#include "base/globals.h"
#include "base/per_login.h"
#include "state/items.h"

// Values of the column "分解类型". Only items of the same kind can be decomposed together.
enum class DecomposeKind {
  none = 0,
  equipment = 1,
  goldWeapon = 2,
  treasure = 3,
  mountGear = 4,
  soulGear = 5,
  card = 6,
  inscription = 7,
  item = 8  // fragments
};
DecomposeKind decomposeKind(const ItemRecord&);

Items handGetDecomposeEquip(DecomposeKind);  // everything that the player can choose; for `none`, items of all kinds
// The part of it that can be chosen automatically: items that are weaker than the worn ones, cards that are active already, and
// items that can't be worn. Never the king's equipment or pieces with an extreme attribute.
Items autoGetDecomposeEquip(DecomposeKind);
bool hasSpare(DecomposeKind);                                 // whether there is anything that can be chosen automatically
std::map<int, int> calculateDecomposeEarnings(const Items&);  // counts by item; below 0: a number of chances to get one
bool isRareToDecompose(const ItemRecord&);                    // whether the player should be asked first

Sent decompose(const Items&);

// Materials for battle patterns are found by chance, up to a limit per day.
struct PatternMaterials {
  int today = 0;
  static int cap(int heroLevel);
  bool bEnoughFive() const;
};
inline PerLogin<PatternMaterials> patternMaterials;
inline Event<> patternMaterialsChanged;
// The limit per day, by the number of the hero's reincarnations.
constexpr Global patternCaps[] = {Global::patternsPerDay,
                                  Global::patternsPerDay,
                                  Global::patternsPerDayAfter2Rebirths,
                                  Global::patternsPerDayAfter3Rebirths,
                                  Global::patternsPerDayAfter4Rebirths,
                                  Global::patternsPerDayAfter5Rebirths,
                                  Global::patternsPerDayAfter6Rebirths,
                                  Global::patternsPerDayAfter7Rebirths};
