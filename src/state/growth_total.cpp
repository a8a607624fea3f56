/*
 * Totals a feature's attributes with the levels that the worn equipment keeps alive. These
 * corrected levels are a copy, given to the feature in place of its own, while the levels of other
 * features pass through unchanged.
 */
#include "state/growth_total.h"

#include "state/king_equipment.h"
#include "state/protection.h"
#include "state/weapon_souls.h"

Attributes totalOf(const Growing& feature, const LevelsOf& of, int job, const Items& worn) {
  const FunctionId function = feature.rules.function;
  if (&feature == &fusion) return fusionTotal(worn, of(function), job);
  Levels alive = of(function);
  for (auto& [place, level] : alive) {
    if (&feature == &weaponSouls && place >= 0 && place < soulPlaces) level = soulAlive(place, level, worn);
    if (&feature == &divineProtection && !pieceAt(place, worn)) level = 0;
  }
  // The return type is spelled out because a deduced one would return a copy instead of a
  // reference.
  return feature.total([&](FunctionId other) -> const Levels& { return other == function ? alive : of(other); }, job);
}
