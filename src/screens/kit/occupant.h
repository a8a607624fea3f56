// Remembers which player or item a row shows. When another one takes the row, taps are ignored for a moment, since they were
// meant for the one before.
#pragma once
#include <cstdint>
#include <set>
#include <string>

#include "engine/change.h"
#include "engine/sight.h"

class Occupant {
 public:
  void is(const std::string& name, Node& row) {
    if (changeTo(present, name)) comesIntoSight(row);
  }
  void is(std::int64_t id, Node& row) { is(std::to_string(id), row); }

 private:
  std::string present;
};

// The same for a button that concerns several players at once, such as "accept all": taps are ignored for a moment after another
// player has joined them.
class Crowd {
 public:
  void has(std::int64_t onlyId, Node& button) {
    if (known.insert(onlyId).second) comesIntoSight(button);
  }

 private:
  std::set<std::int64_t> known;
};
