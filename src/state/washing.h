// Washing: random attributes of the equipment positions, which the player can roll anew.
#pragma once
#include <map>

#include "base/event.h"
#include "base/per_login.h"
#include "state/attributes.h"
#include "state/resources.h"

struct Washed {
  Attributes now, rolled;  // `rolled` replaces `now` if the player keeps it
};
inline PerLogin<std::map<int, Washed>> washed;  // by position
inline Event<> washingTold;

std::vector<Cost> washingCosts();
void wash(int position);
void keepWashed(int position);
