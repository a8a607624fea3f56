// The way through an instance, for its panel to keep: the hero goes on along it while nobody is there, if he fights by himself.
// An arrow at his feet points to where he is expected.
#pragma once
#include <string_view>
#include <vector>

#include "engine/timer.h"
#include "state/fighting.h"

std::vector<MapCell> readWaypoints(std::string_view cell);  // "12|30-40|55"; "0" are none

class WaypointFight {
 public:
  explicit WaypointFight(StageWay);
  ~WaypointFight();
  WaypointFight(const WaypointFight&) = delete;

  void goTo(int waypoint) { way->next = waypoint - 1; }  // from 1; none behind the last
  void leadOn(bool on) { way->leadsOn = on; }  // also while he doesn't fight by himself
  // From now on he doesn't stand idle for long: then he fights again, whatever the player has switched off.
  void neverRests();

 private:
  const std::shared_ptr<StageWay> way;
  float idle = 0;
  Timer arrow, watching;
};
