// The places on the present map that the player can send the hero to.
#pragma once
#include <functional>
#include <string>
#include <vector>

#include "base/tables.h"
#include "world/path.h"

struct Goal {
  enum Kind { npc, monster, gate } kind;
  int id;
  std::string name, shortName;  // `name` is for lists, `shortName` for the map
  MapCell cell;                 // where it is marked on the map
  int level = 0;                // the level that the hero should have
  bool tooHard = false;         // whether the hero's level is below that
};
std::vector<Goal> goalsOf(Goal::Kind);

// For which levels a map is, such as "1转18~2转20级"; "" if the table doesn't say so.
std::string levelsOf(const TableRow& map);

// Sends the hero there, by flight if he has one left today. He always walks to gates. When he reaches an NPC, calls `atNpc`.
void goTo(const Goal&, std::function<void()> atNpc);
