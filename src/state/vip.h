// The hero's progress towards the next VIP level.
#pragma once
#include <cstdint>
#include <string>

#include "base/event.h"
#include "base/per_login.h"

struct VipRecord {
  std::int64_t vipExp = 0;
  bool hasCanReceiveReward = false;
  bool gainsOnline = false;  // the hero gains experience for time online, up to a limit
  double toldAt = 0;         // run time
};
inline PerLogin<VipRecord> VipInfo;
inline Event<> vipChanged;

std::string vipName(int level);  // "VIP3"; above the tenth they are called SVIP

double secondsOfVipExperience();  // until the hero gains no more experience for time online; 0: he gains none now
