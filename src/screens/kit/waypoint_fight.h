// Leads the hero through an instance; a member of the instance's panel. With automatic fighting he walks on to the next waypoint
// when no monster is left. An arrow at his feet points there.
#pragma once
#include <string_view>
#include <vector>

#include "engine/timer.h"
#include "state/fighting.h"

std::vector<MapCell> readWaypoints(std::string_view cell);  // "12|30-40|55"; "0": none

class WaypointFight {
 public:
  enum class Arrow { whileFree, whileRunning };  // shown while the hero has only to go there, or once he has run for a second
  explicit WaypointFight(StageWay, Arrow = Arrow::whileFree);
  ~WaypointFight();
  WaypointFight(const WaypointFight&) = delete;

  void goTo(int waypoint) { way->next = waypoint - 1; }  // counted from 1; beyond the last one: nowhere
  void leadOn(bool on) { way->leadsOn = on; }            // true: the hero walks on even without automatic fighting
  // From now on, the hero starts fighting again when he has stood idle for a while, even if the player has switched it off.
  void neverRests();

 private:
  void point(Arrow, float seconds);

  const std::shared_ptr<StageWay> way;
  float idle = 0, running = 0;  // seconds
  Timer arrow, watching;
};
