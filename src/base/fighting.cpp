/*
 * Holds the switch for the hero's automatic fighting and chooses the monster for it. A hold is a
 * deadline in run time, so it ends by itself. The choice goes through the living hostile monsters
 * once and searches paths only afterwards.
 */
#include "base/fighting.h"

#include <algorithm>

#include "base/map.h"
#include "base/roles.h"
#include "engine/timer.h"

void setAutoFight(bool on) {
  const bool changes = std::exchange(*autoFight, {.on = on}).on != on;
  if (changes) autoFightChanged();
}
void SetAutoFightPauseTime(double seconds) { autoFight->heldUntil = runTime() + seconds; }
bool isAutoFightHeld() { return runTime() < autoFight->heldUntil; }

// He would be led to another map.
static bool leadsThroughGate(const std::vector<MapCell>& way) {
  return std::ranges::any_of(nowMap().gates, [&](const Gate& gate) {
    return std::ranges::find(way, MapCell{gate.SPointX, gate.SPointY}) != way.end();
  });
}

// The one that the player has selected, or else the nearest that can be reached.
int GetAutoSeletedTarget() {
  const MapCell here = PlayerPool.getHero()->logicPos;
  std::vector<std::pair<int, const Role*>> foes;
  for (const auto& [id, role] : PlayerPool.playerList) {
    if (role->pType != Role::monster || !role->alive() || GetRelation(*role) != hostile) continue;
    if (id == GetSeletedTarget()) return id;
    foes.emplace_back(steps(here, role->logicPos), role.get());
  }
  std::ranges::sort(foes, {}, &std::pair<int, const Role*>::first);
  // The nearest come first, so the costly path search stops at the first foe that can be reached.
  // One at most a step away needs no path.
  for (const auto& [distance, foe] : foes) {
    const std::vector<MapCell> way = nowWalkGrid().path(here, foe->logicPos);
    if (distance <= 1 || (!way.empty() && way.back() == foe->logicPos && !leadsThroughGate(way)))
      return foe->id;
  }
  return 0;
}
