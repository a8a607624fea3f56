// What members of the hero's guild have given to each other in an activity.
#pragma once
#include <string>
#include <vector>

#include "base/event.h"

struct Donation {
  std::string name;
  int offer = -1;  // of the activity, in the order of their keys, from 0
};
inline Event<int, const std::vector<Donation>&> donationsTold;  // with the activity's main id

void send_msg_6_92(int mainId);  // asks for them
