/*
 * Holds the last ranking the server told and matches it with an activity's prizes. sendMsg_22_3
 * asks for one kind; the answer replaces the shared record and then raises the event, so listeners
 * find it complete. g_ActivityRankData copies names from such a record into the prizes, if the
 * kinds agree.
 */
#include "state/activity_ranking.h"

#include <algorithm>

#include "base/messages.h"
#include "base/text.h"
#include "engine/timer.h"
#include "proto/ranking.pb.h"

namespace {

ActivityRanking::Place placeOf(const ranking::ActivityRank::Place& told) {
  return {asc2utf(told.szname()), told.dwcombatscore(), told.dwlevel(),  told.dwwing(),   told.dwride(),
          told.dwdragun(),        told.dwnowoffice(),   told.dwdouhun(), told.dwneigong()};
}

const On<ranking::ActivityRank> told{[](const ranking::ActivityRank& told) {
  ActivityRanking& ranking = *activityRanking;
  // The new record starts with no places, so the loop below doesn't append to an earlier ranking.
  // The told wait becomes a moment: 30 told at run time 100 gives 130, and GetRefreshCD returns 10
  // at 120.
  ranking = {.kind = told.kind(),
             .own = placeOf(told.own()),
             .myRank = told.has_myrank() ? told.myrank() : -1,
             .refreshAt = runTime() + told.refresh()};
  for (const auto& place : told.info()) ranking.places.push_back(placeOf(place));
  activityRankingTold();
}};

}  // namespace

double ActivityRanking::GetRefreshCD() const { return std::max(refreshAt - runTime(), 0.0); }

Sent sendMsg_22_3(int kind) {
  ranking::ActivityRankRequest request;
  request.set_kind(kind);
  return send(request);
}

void g_ActivityRankData(std::vector<ActivityCellRecord>& prizes, const ActivityRanking& ranking) {
  // The first prize stands for all, so they must belong to one activity.
  const TableRow activity = mydb_huodongzhu_tbl[prizes.empty() ? 0 : prizes[0].mainid];
  if (!activity || activity["排行榜结算类型|RankkprizeType"] != ranking.kind) return;
  for (std::size_t place = 0; place < prizes.size(); ++place) {
    // Prizes and places are paired by index, so both must begin with the best. With three prizes
    // and two players, the third prize gets the placeholder, which also overwrites a name from an
    // earlier call.
    const bool held = place < ranking.places.size() && !ranking.places[place].name.empty();
    prizes[place].szName = held ? ranking.places[place].name : "虚位以待";
  }
}
