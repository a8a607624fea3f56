// What the screens of the disordered realm share.
#pragma once
#include <string>
#include <vector>

#include "base/record.h"
#include "engine/ref.h"

struct RealmRanking {
  std::vector<Record> players;  // the best first: their place, name, floor and seconds
  std::string own;              // the hero's place; "" without one
};
NodeRef UI_PeakFB_Rank(RealmRanking);
