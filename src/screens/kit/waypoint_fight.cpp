/*
 * Turns the hero's arrow towards the next waypoint and can restart automatic fighting. The
 * constructor shares the way with stageWay, so later calls of goTo() and leadOn() change the same
 * object. A timer calls point() about ten times a second, and the destructor resets the arrow.
 */
#include "screens/kit/waypoint_fight.h"

#include <algorithm>
#include <cmath>

#include "base/text.h"
#include "world/map.h"

namespace {

bool seesRival() {
  return std::ranges::any_of(PlayerPool.getAllHeroInScreen(),
                             [](const RoleRef<Role>& player) { return GetRelation(*player) == hostile; });
}

// Whether the hero has nothing else to do than to go there.
bool hasOnlyToGo(MapCell goal) {
  // One step from the goal counts as having arrived.
  return steps(PlayerPool.getHero()->logicPos, goal) > 1 && !GetAutoSeletedTarget() && !seesRival();
}

}  // namespace

std::vector<MapCell> readWaypoints(std::string_view cell) {
  std::vector<MapCell> way;
  if (cell == "0") return way;
  for (const Cell point : Split(cell, "-")) {
    const Pieces parts = Split(point, "|");
    way.push_back({parts[0], parts[1]});
  }
  return way;
}

WaypointFight::WaypointFight(StageWay given, Arrow shows) : way(std::make_shared<StageWay>(std::move(given))) {
  stageWay = way;
  arrow = every(0.1, [this, shows](float seconds) { point(shows, seconds); });
}
WaypointFight::~WaypointFight() { PlayerPool.getHero()->setDirArrowAngle(); }

void WaypointFight::point(Arrow shows, float seconds) {
  constexpr float soon = 1;
  const RoleRef<HeroRecord> hero = PlayerPool.getHero();
  // Any other state sets the time back to 0, so only an unbroken run of a second brings up the
  // arrow.
  running = hero->state == "run" ? running + seconds : 0;
  const MapCell* const goal = way->ahead();
  if (!goal || !(shows == Arrow::whileRunning ? running >= soon : hasOnlyToGo(*goal))) return hero->setDirArrowAngle();
  const Vec2 ahead = TransLogicPosToWorldPosVec2(*goal) - TransLogicPosToWorldPosVec2(hero->logicPos);
  hero->setDirArrowAngle(std::atan2(ahead.y, ahead.x));
}

void WaypointFight::neverRests() {
  constexpr float longest = 15;
  watching = every(1, [this](float seconds) {
    idle = PlayerPool.getHero()->state == "stand" ? idle + seconds : 0;
    if (idle < longest) return;
    // Counting starts afresh, so if the player switches automatic fighting off again, he gets
    // another 15 seconds of standing before it restarts.
    idle = 0;
    if (!autoFight->on) setAutoFight(true);
  });
}
