#include "state/dragon_ridge.h"

#include "base/map.h"
#include "base/messages.h"
#include "base/per_login.h"
#include "proto/dragon_ridge.pb.h"

namespace {

PerLogin<RidgeEnergyRecord> energy;
PerLogin<RidgeMissionRecord> mission;
PerLogin<bool> there;

const On<ridge::Energy> energyTold{[](const ridge::Energy& told) {
  *there = true;
  *energy = {told.ncount(), told.bopen(), told.bopennow()};
  ridgeChanged();
}};

const On<ridge::Mission> missionTold{[](const ridge::Mission& told) {
  *mission = {told.bstatus(), told.dwrecordedlevel(), told.dwloops(), told.dwcount(), told.dwtotalcount()};
  ridgeChanged();
}};

}  // namespace

bool isOnDragonRidge() {
  const int mark = Map_GetNowMapData().nSpecialMark;
  return mark == dragonRidge || mark == bloodRoad || mark == ridgeAltar;
}
bool ridgeIsThere() { return *there; }
const RidgeEnergyRecord& g_GetMoLongLing_EnergyData() { return *energy; }
const RidgeMissionRecord& g_GetMoLongLing_MissionData() { return *mission; }
