// What the hero can go to on the map where he is.
#pragma once
#include <functional>
#include <string>
#include <vector>

#include "base/path.h"

struct Goal {
  enum Kind { npc, monster, gate } kind;
  int id;
  std::string name, shortName;  // in a list, and on the map
  MapCell cell;
  int level = 0;         // that he should have
  bool tooHard = false;  // he hasn't
};
std::vector<Goal> goalsOf(Goal::Kind);

// By the flying shoe while he may use it today; gates he walks to. What is given happens when he stands before an NPC.
void goTo(const Goal&, std::function<void()> atNpc);
