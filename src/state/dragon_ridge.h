// The dragon ridge, where the heroes of several servers meet.
#pragma once
#include "base/event.h"

// What kinds of map it has: "特殊地图标示|nSpecialMark" of the map table.
enum RidgeMap { dragonRidge = 41, bloodRoad = 43, ridgeAltar = 44 };
bool isOnDragonRidge();

struct RidgeEnergyRecord {
  int nCount = 0;
  bool bopen = false;     // the altar has opened today
  bool bopennow = false;  // it is open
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
