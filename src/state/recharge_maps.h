// Maps for the players who have recharged most. A group has three maps for one player each, and a fourth for everybody who has
// recharged enough. The server's age decides which group is open.
#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "base/event.h"
#include "base/per_login.h"
#include "base/tables.h"

inline const Table mydb_chongzhimap_tbl{"chongzhimap"};

struct RechargeRank {
  std::string szName;     // as shown
  std::int64_t nVal = 0;  // ingots
};
inline PerLogin<std::vector<RechargeRank>> rechargeRanks;  // the best first
void send_msg_chongzhimapRank();
inline Event<> rechargeRanksTold;

struct RechargeBoss {
  int itemid = 0;     // row of the table monster
  int itemcount = 0;  // seconds until the boss appears again; 0: it is there
};
void send_msg_chongzhimapBoss();
inline Event<std::vector<RechargeBoss>> rechargeBossesTold;
