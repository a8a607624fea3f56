#include "screens/kit/waypoint_fight.h"

#include <cmath>

#include "base/fighting.h"
#include "base/map.h"
#include "base/roles.h"
#include "base/text.h"
#include "state/fighting.h"

namespace {

constexpr double hold = 99999;  // automatic fighting waits while he walks

WaypointFight* current = nullptr;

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

WaypointFight::WaypointFight(std::vector<MapCell> points, Rule rule) : way(std::move(points)), rule(rule) {
  current = this;
  PlayerPool.getHero()->setDirArrowAngle();
  if (!way.empty()) arrow = every(0.5, [this](float seconds) { pointArrow(seconds); });
}

WaypointFight::~WaypointFight() {
  if (current == this) current = nullptr;
  SetAutoFightPauseTime(0);
  stopWalk();
  PlayerPool.getHero()->setDirArrowAngle();
}

void WaypointFight::go(bool on) {
  if (on) {
    if (!steps.running()) steps = every(0.5, [this](float seconds) { step(seconds); });
    return;
  }
  steps.stop();
  walking.stop();
  PlayerPool.getHero()->stopRun();
}

void WaypointFight::neverRests() {
  constexpr float longest = 15;
  watching = every(1, [this](float seconds) {
    idle = PlayerPool.getHero()->state == "stand" ? idle + seconds : 0;
    if (idle < longest) return;
    idle = 0;
    setAutoFight(true);
    go(true);
  });
}

const MapCell* WaypointFight::goal() const {
  return next >= 1 && next <= static_cast<int>(way.size()) ? &way[next - 1] : nullptr;
}

void WaypointFight::step(float seconds) {
  pause -= seconds;
  if (pause > 0) return;
  const RoleRef<HeroRecord> hero = PlayerPool.getHero();
  if (GetAutoSeletedTarget()) {
    stopWalk();
    return SetAutoFightPauseTime(0);
  }
  SetAutoFightPauseTime(hold);
  if (rule == goesOnByItself && goal() && *goal() == hero->logicPos) ++next;
  if (goal() && hero->state != "run" && !walking.running()) walk();
}

// But not on a way that somebody else has sent him.
void WaypointFight::stopWalk() {
  const StepList& steps = PlayerPool.getHero()->stepList;
  if (bound.x >= 0 && !steps.empty() && MapCell{steps.front().x, steps.front().y} == bound) PlayerPool.getHero()->stopRun();
  bound = {};  // the fight may lead to the same place
}

void WaypointFight::walk() {
  walking = every(0.5, [this] {
    const RoleRef<HeroRecord> hero = PlayerPool.getHero();
    if (pause > 0 || !goal() || !hero->stepList.empty()) return false;  // the player may have sent him elsewhere
    if (!hero->isAbleMove()) return true;
    hero->runByAStar(goal()->x, goal()->y);
    if (!hero->stepList.empty()) bound = {hero->stepList.front().x, hero->stepList.front().y};
    return false;
  });
}

// While he fights there is none; it comes back a moment later.
void WaypointFight::pointArrow(float seconds) {
  const RoleRef<HeroRecord> hero = PlayerPool.getHero();
  if (!goal()) return;
  if (hero->state != "run" && (restsUnpointed || hero->state != "stand")) {
    hero->setDirArrowAngle();
    arrowHidden = 0;
    return;
  }
  constexpr float delay = 1;
  if (!hero->dirArrow && arrowHidden < delay) {
    arrowHidden += seconds;
    return;
  }
  const Vec2 ahead = TransLogicPosToWorldPosVec2(*goal()) - TransLogicPosToWorldPosVec2(hero->logicPos);
  hero->setDirArrowAngle(std::atan2(ahead.y, ahead.x));
}

void g_PauseFBAutoFight() {
  constexpr float seconds = 5;
  if (current) current->pause = seconds;
}
void g_SwitchFBAutoFight(bool on) {
  if (current) current->go(on);
}
