/*
 * Keeps the server's news of the ridge and answers whether, when and by whom it can be entered.
 * Energy and mission messages replace their records and fire ridgeChanged, while the list of
 * bosses is renewed without an event. The conditions for entry are three separate functions, so a
 * caller has to ask each of them.
 */
#include "state/dragon_ridge.h"

#include <algorithm>

#include "base/globals.h"
#include "base/levels.h"
#include "base/messages.h"
#include "base/per_login.h"
#include "base/server_clock.h"
#include "proto/dragon_ridge.pb.h"
#include "state/amounts.h"
#include "world/map.h"
#include "world/roles.h"

namespace {

PerLogin<RidgeEnergyRecord> energy;
PerLogin<RidgeMissionRecord> mission;
PerLogin<std::set<int>> deadBeasts;
PerLogin<bool> there;

// Any energy message proves that this server takes part, whatever it contains.
const On<ridge::Energy> energyTold{[](const ridge::Energy& told) {
  *there = true;
  *energy = {told.ncount(), told.bopen(), told.bopennow(), told.dwendtime(), told.nmonster()};
  *deadBeasts = {told.killed().begin(), told.killed().end()};
  ridgeChanged();
}};

const OnRecord<ridge::Mission> missionTold{[](const ridge::Mission& told) {
  *mission = {told.bstatus(), told.dwrecordedlevel(), told.dwloops(), told.dwcount(), told.dwtotalcount()};
  ridgeChanged();
}};

const On<ridge::Bosses> bossesTold{[](const ridge::Bosses& told) {
  ridgeBosses->clear();
  for (const ridge::Bosses::Boss& boss : told.bosses()) ridgeBosses->push_back({boss.nid(), momentTold(boss.ntime())});
}};

}  // namespace

// Relies on the marks of the ridge's maps lying together, from dragonRidge to ridgeAltar.
bool isOnDragonRidge() {
  const int mark = Map_GetNowMapData().nSpecialMark;
  return mark >= MapMark::dragonRidge && mark <= MapMark::ridgeAltar;
}

// Returns the full requirement, not the missing part: if 3 are needed and the hero has 1, the
// result is 3.
int rebirthsForRidge() {
  const int needed = globalValue(Global::rebirthsForRidge);
  return ReincarnationInfo.getShowLv(PlayerPool.getHero()->dwLevel).reincarnations < needed ? needed : 0;
}

// The longer wait counts. If 10 days are needed and the server has been open for 4, that leaves 6;
// a merge 2 days ago with 5 needed leaves 3, so the result is 6. Without a merge only the first
// wait applies, and 0 keeps the result from going negative.
int daysUntilRidge() {
  const int merged = g_getMergeServerDays();
  return std::max({0, int(globalValue(Global::serverDaysBeforeRidge)) - g_getOpenServerDays(),
                   merged > 0 ? int(globalValue(Global::daysBetweenMergeAndRidge)) - merged : 0});
}

bool ridgeLetsIn() {
  constexpr int opens = 30 * 60, closes = 23 * 3600 + 30 * 60;  // seconds after midnight, both included
  // Fractions are dropped, so the whole last second, 23:30:00, still counts as open.
  const int second = static_cast<int>(server.ofDay());
  return second >= opens && second <= closes;
}
bool ridgeIsThere() { return *there; }
const RidgeEnergyRecord& g_GetMoLongLing_EnergyData() { return *energy; }
const RidgeMissionRecord& g_GetMoLongLing_MissionData() { return *mission; }
const std::set<int>& g_GetMoLongLing_JiTanData() { return *deadBeasts; }

void goToAltar(int beast) {
  ridge::GoToAltar go;
  go.set_monster(beast);
  send(go);
}
Sent send_msg_31_34() { return send(ridge::QueryBosses()); }
