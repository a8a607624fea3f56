// The dragon ridge, a region where heroes of several servers meet.
#pragma once
#include <cstdint>
#include <set>
#include <vector>

#include "base/event.h"
#include "base/per_login.h"
#include "base/request_end.h"
#include "base/tables.h"

bool isOnDragonRidge();

int rebirthsForRidge();  // the number of reincarnations that the hero needs to enter; 0 if he has enough
int daysUntilRidge();    // days until it opens to this server; 0: it is open
bool ridgeLetsIn();      // whether it can be entered at this hour

struct RidgeEnergyRecord {
  int nCount = 0;
  bool bopen = false;          // the altars have opened today
  bool bopennow = false;       // the altars are open
  std::int64_t dwEndTime = 0;  // when they close
  int nMonster = 0;            // the beast whose altar the hero has chosen; 0: none yet
};
const RidgeEnergyRecord& g_GetMoLongLing_EnergyData();
bool ridgeIsThere();  // whether this server takes part, which is known once it has told the energy

struct RidgeMissionRecord {
  int bStatus = 0;          // 0 offered, 1 accepted, 2 target reached, 3 all rings done
  int dwRecordedLevel = 0;  // row of the table kuafu_huanshirenwu
  int dwLoops = 0;
  int dwCount = 0, dwTotalCount = 0;  // monsters slain, and monsters to slay
};
const RidgeMissionRecord& g_GetMoLongLing_MissionData();

inline Event<> ridgeChanged;

// The bosses of the ridge. Rows whose column "开启刷怪" is 0 are the beasts of the altars.
inline const Table mydb_dragonridgemonster_tbl{"dragonridgemonster"};
const std::set<int>& g_GetMoLongLing_JiTanData();  // the dead beasts
constexpr int altarHours = 3, hoursForAll = 1;     // opening time; in the last hour, all altars are open to everybody
void goToAltar(int beast);

struct RidgeBoss {
  int nID = 0;
  std::int64_t nTime = 0;  // when the boss appears again
};
inline PerLogin<std::vector<RidgeBoss>> ridgeBosses;
Sent send_msg_31_34();  // asks when the bosses appear
