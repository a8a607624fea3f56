// How the hero comes on towards the next VIP level.
#pragma once
#include <cstdint>
#include <string>

#include "base/event.h"
#include "base/per_login.h"

struct VipRecord {
  std::int64_t vipExp = 0;
  bool hasCanReceiveReward = false;
  bool gainsOnline = false;  // some for the time that he plays, up to a limit
  double toldAt = 0;         // in run time
};
inline PerLogin<VipRecord> VipInfo;
inline Event<> vipChanged;

std::string vipName(int level);  // "VIP3"; above the tenth they are called SVIP

double secondsOfVipExperience();  // until the limit is reached; 0: it is
