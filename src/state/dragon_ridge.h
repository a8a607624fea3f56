// The dragon ridge, where the heroes of several servers meet.
#pragma once
#include <cstdint>
#include <set>
#include <vector>

#include "base/event.h"
#include "base/per_login.h"
#include "base/request_end.h"
#include "base/tables.h"

bool isOnDragonRidge();

int rebirthsForRidge();  // that it asks for, while he has had fewer; else 0
int daysUntilRidge();  // opens to this server, by its own days and those since it was merged; 0: it is open
bool ridgeLetsIn();    // at this hour

struct RidgeEnergyRecord {
  int nCount = 0;
  bool bopen = false;     // the altar has opened today
  bool bopennow = false;  // it is open
  std::int64_t dwEndTime = 0;  // until then
  int nMonster = 0;            // the one altar that the hero may enter before the last hour; 0: he has the choice
};
const RidgeEnergyRecord& g_GetMoLongLing_EnergyData();
bool ridgeIsThere();  // this server takes part; then it has told of the energy

struct RidgeMissionRecord {
  int bStatus = 0;          // 0 offered, 1 taken, 2 its target is reached, 3 all rings are done
  int dwRecordedLevel = 0;  // row of the table kuafu_huanshirenwu
  int dwLoops = 0;
  int dwCount = 0, dwTotalCount = 0;  // monsters
};
const RidgeMissionRecord& g_GetMoLongLing_MissionData();

inline Event<> ridgeChanged;

// Its bosses. The beasts of the altars are those that no hour brings: "开启刷怪" is 0.
inline const Table mydb_dragonridgemonster_tbl{"dragonridgemonster"};
const std::set<int>& g_GetMoLongLing_JiTanData();  // beasts that are dead
constexpr int altarHours = 3, hoursForAll = 1;  // the altars are open so long; in the last of it each to everybody
void goToAltar(int beast);

struct RidgeBoss {
  int nID = 0;
  std::int64_t nTime = 0;  // when it comes again
};
inline PerLogin<std::vector<RidgeBoss>> ridgeBosses;
Sent send_msg_31_34();  // when do they come?
