// Rankings of the players on this server.
#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "base/event.h"
#include "base/per_login.h"
#include "base/request_end.h"

struct RankedPlayer {
  std::int64_t id = 0;  // the character's permanent id
  std::string name, clan;
  int job = 0;
  std::int64_t value = 0;  // fight power, or level
};

struct Ranking {
  // By fight power: warriors 0, mages 1, taoists 2, all 3; by level the same from 4 on.
  int type = 3;
  std::vector<RankedPlayer> players;  // the best first
  int GetCurRankType() const { return type; }
};
inline PerLogin<Ranking> RankList;
inline constexpr int byRecharge = 15;  // another type, used by activities
inline PerLogin<std::vector<RankedPlayer>> rechargeLeaders;
inline Event<> rankingChanged;

// Asks for a ranking. With a flag, the type is that of an activity's ranking (state/activity_ranking.h): with 1 its screen opens,
// with 2 only the data comes.
Sent sendMsg_22_1(int rankType, int flag = 0);
