// Shared by the screens of the disordered realm.
#pragma once
#include <string>
#include <vector>

#include "base/record.h"
#include "engine/ref.h"

struct RealmRanking {
  std::vector<Record> players;  // the best first, with place, name, floor and seconds
  std::string own;              // the hero's place; "" if he isn't listed
};
NodeRef UI_PeakFB_Rank(RealmRanking);
