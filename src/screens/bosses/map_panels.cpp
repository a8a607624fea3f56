/*
 * Decides which panels stand beside the map that `bossMap` holds. Each place asks panelsOf whether
 * its panel belongs to the present map. The panels are compared by address, so a copy of a
 * BossPanel would not be found.
 */
#include "screens/bosses/map_panels.h"

#include <algorithm>

#include "screens/kit/map_panel.h"
#include "state/boss_map.h"

namespace {

std::vector<const BossPanel*> panelsOf(const BossMap& map) {
  // A sham room gets just the way out, whatever kind of boss it holds.
  if (map.shamRoom) return {&bossWayOut};
  switch (map.kind) {
    case fieldBoss: return {&bossInside, &bossWayOut};
    case personalBoss: return {&bossInside};
    case darkBoss: return {&bossDamage, &bossWayOut};
    case illusionBoss:
    case darkHallBoss: return {&floorDamage};
    default: return {&bossWayOut};
  }
}

PanelPlace placeOf(const BossPanel& panel) {
  return {panel.slot, [&panel] { return *bossMap && std::ranges::count(panelsOf(**bossMap), &panel); },
          [&panel] { return panel.open(**bossMap); }, bossMapChanged, [] { bossMap->reset(); }};
}
PanelPlace places[] = {placeOf(bossInside), placeOf(bossDamage), placeOf(floorDamage), placeOf(bossWayOut)};

}  // namespace
