// Remembers whom, or which piece of the bag, a row shows while others come and go. A tap on its way means who stood there before.
#pragma once
#include <cstdint>
#include <set>
#include <string>
#include <utility>

#include "engine/sight.h"

class Occupant {
 public:
  void is(const std::string& name, Node& row) {
    if (std::exchange(present, name) != name) comesIntoSight(row);
  }
  void is(std::int64_t id, Node& row) { is(std::to_string(id), row); }

 private:
  std::string present;
};

// The same for a button that answers several players at once: a tap on its way doesn't mean somebody who has just joined them.
class Crowd {
 public:
  void has(std::int64_t onlyId, Node& button) {
    if (known.insert(onlyId).second) comesIntoSight(button);
  }

 private:
  std::set<std::int64_t> known;
};
