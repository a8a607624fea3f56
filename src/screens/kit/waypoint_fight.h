// The hero fights his way through an instance by himself: along its waypoints, and against whatever automatic
// fighting picks there. An arrow at his feet shows where he goes. There is one at a time, for a page to keep.
#pragma once
#include <string_view>
#include <vector>

#include "base/path.h"
#include "engine/timer.h"

std::vector<MapCell> readWaypoints(std::string_view cell);  // "12|30-40|55"; "0" are none

class WaypointFight {
 public:
  // Who comes onto a waypoint goes on to the next one, or waits to be told.
  enum Rule { goesOnByItself, waitsForWaves };
  WaypointFight(std::vector<MapCell> way, Rule);
  ~WaypointFight();  // he stops on it, and automatic fighting is free again
  WaypointFight(const WaypointFight&) = delete;

  void go(bool on);
  void goTo(int waypoint) { next = waypoint; }  // from 1; none behind the last
  // From now on he doesn't stand idle for long: then he fights again, whatever the player has switched off.
  void neverRests();
  void pointOnlyOnTheWay() { restsUnpointed = true; }  // no arrow while he stands

 private:
  friend void g_PauseFBAutoFight();
  void step(float seconds);
  void walk();
  void stopWalk();
  void pointArrow(float seconds);
  const MapCell* goal() const;

  const std::vector<MapCell> way;
  const Rule rule;
  int next = 1;
  MapCell bound;  // where he has been sent last
  bool restsUnpointed = false;
  float pause = 0, idle = 0, arrowHidden = 0;
  Timer steps, walking, arrow, watching;
};

// The player's own hand, as the HUD tells: he has used a skill, or switched automatic fighting.
void g_PauseFBAutoFight();
void g_SwitchFBAutoFight(bool on);
