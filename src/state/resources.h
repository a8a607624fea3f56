// Resources: money, merit, true qi, gem essence and so on, which aren't in the bag. Each is named by the item of the tables that
// stands for it.
#pragma once
#include <cstdint>
#include <vector>

#include "base/resource_ids.h"

// How much the hero can spend of a resource, or of an item in his bag. Items on his stall and expired ones don't count.
std::int64_t heldOf(int itemId);

struct Cost {
  int item = 0;
  std::int64_t needed = 0;
  std::vector<int> others = {};  // items that can be used as well
};
std::int64_t heldOf(const Cost&);
bool covered(const Cost&);
bool covered(const std::vector<Cost>&);  // all of them
