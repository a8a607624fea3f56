// The hero's team in the panel beside the world: its members, their health, and a menu for each. Without a team, it offers ways
// to join or found one.
#pragma once
#include "base/list.h"

struct TeamView {
  bool levels = true;
  std::size_t from = 0, most = 100;  // which members are shown, the leader first
};
// Draws the present state. Members keep their rows, so it can be called after every change.
void showTeam(ListView, TeamView = {});
