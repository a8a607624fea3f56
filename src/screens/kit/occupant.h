// Who stands in a row, where others come and go. A tap on its way means who stood there before.
#pragma once
#include <string>
#include <utility>

#include "engine/sight.h"

class Occupant {
 public:
  void is(const std::string& name, Node& row) {
    if (std::exchange(present, name) != name) comesIntoSight(row);
  }

 private:
  std::string present;
};
