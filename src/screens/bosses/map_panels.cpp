#include "screens/bosses/map_panels.h"

#include "screens/kit/map_panel.h"
#include "state/boss_map.h"

namespace {

constexpr const BossPanel* all[] = {&bossInside, &bossDamage, &floorDamage, &bossWayOut};

std::vector<const BossPanel*> panelsOf(const BossMap& map) {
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

const Listening moved = bossMapChanged.listen([] {
  for (const BossPanel* panel : all) panel->slot.close();
  if (!*bossMap) return;
  for (const BossPanel* panel : panelsOf(**bossMap)) showMapPanel(panel->open(**bossMap));
});

}  // namespace
