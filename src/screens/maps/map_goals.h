// The places on the present map that the player can send the hero to.
#pragma once
#include <functional>
#include <string>
#include <vector>

#include "base/path.h"

struct Goal {
  enum Kind { npc, monster, gate } kind;
  int id;
  std::string name, shortName;  // `name` is for lists, `shortName` for the map
  MapCell cell;
  int level = 0;         // the level that the hero should have
  bool tooHard = false;  // whether the hero's level is below that
};
std::vector<Goal> goalsOf(Goal::Kind);

// Sends the hero there, by flight if he has one left today. He always walks to gates. When he reaches an NPC, calls `atNpc`.
void goTo(const Goal&, std::function<void()> atNpc);
