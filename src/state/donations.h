// Donations between members of the hero's guild, which belong to an activity.
#pragma once
#include <string>
#include <vector>

#include "base/event.h"

struct Donation {
  std::string name;
  int offer = -1;  // index of the activity's entry, from 0
};
inline Event<int, const std::vector<Donation>&> donationsTold;  // the first argument is the activity's main id

void send_msg_6_92(int mainId);  // asks for the donations
