// Attributes that the positions of the hero's equipment have by chance, and that he may roll anew.
#pragma once
#include <map>

#include "base/event.h"
#include "base/per_login.h"
#include "state/attributes.h"
#include "state/resources.h"

struct Washed {
  Attributes now, rolled;  // the latter wait for him to keep them
};
inline PerLogin<std::map<int, Washed>> washed;  // by position
inline Event<> washingTold;

std::vector<Cost> washingCosts();
void wash(int position);
void keepWashed(int position);
