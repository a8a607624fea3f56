// Rankings with prizes that an activity pays.
#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "base/event.h"
#include "base/per_login.h"
#include "base/request_end.h"
#include "state/activities.h"

// The column "排行榜结算类型|RankkprizeType" of huodongzhu says which ranking an activity uses.
struct ActivityRanking {
  // A player in the ranking, with his progress in everything that players can be ranked by.
  struct Place {
    std::string name;
    std::int64_t score = 0;
    int level = 0;
    int wings = 0, mount = 0, veins = 0, office = 0, fightSoul = 0, innerPower = 0;  // rows of their tables; offices count from 0
  };
  int kind = -1;
  std::vector<Place> places;  // the best first
  Place own;
  int myRank = -1;       // -1: not listed
  double refreshAt = 0;  // run time from which the server can be asked again
  double GetRefreshCD() const;
};
inline PerLogin<ActivityRanking> activityRanking;
inline Event<> activityRankingTold;

Sent sendMsg_22_3(int kind);  // asks for a ranking

// Writes the names of the ranked players into the prizes for their places, if the activity uses this ranking.
void g_ActivityRankData(std::vector<ActivityCellRecord>& prizes, const ActivityRanking&);
