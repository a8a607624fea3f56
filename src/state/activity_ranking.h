// Rankings that an activity pays prizes for.
#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "base/event.h"
#include "base/per_login.h"
#include "base/request_end.h"
#include "state/activities.h"

// By "排行榜结算类型|RankkprizeType" of huodongzhu.
struct ActivityRanking {
  // How far somebody has come in what players are ranked by.
  struct Place {
    std::string name;
    std::int64_t score = 0;
    int level = 0;
    int wings = 0, mount = 0, veins = 0, office = 0, fightSoul = 0, innerPower = 0;  // rows; the office from 0
  };
  int kind = -1;
  std::vector<Place> places;  // the best first
  Place own;
  int myRank = -1;       // -1: not listed
  double refreshAt = 0;  // when the server can be asked again, in run time
  double GetRefreshCD() const;
};
inline PerLogin<ActivityRanking> activityRanking;
inline Event<> activityRankingTold;

Sent sendMsg_22_3(int kind);  // asks for it

// Names on the prizes who holds their places, if the activity goes by this ranking.
void g_ActivityRankData(std::vector<ActivityCellRecord>& prizes, const ActivityRanking&);
