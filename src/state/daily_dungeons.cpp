#include "state/daily_dungeons.h"

#include <algorithm>

#include "base/messages.h"
#include "proto/dungeons.pb.h"

namespace {

const On<dungeons::DailyRun> runTold{[](const dungeons::DailyRun& told) {
  const int before = dailyRun->dailyKind;
  if (told.dailykind() == 0) {
    dailyRun->dailyKind = 0;
    if (before) inDailyDungeon(false);
    return;
  }
  *dailyRun = {told.dailykind(),
               told.prizetype(),
               told.nowwave(),
               told.maxwave(),
               told.prizeungot(),
               told.killed(),
               told.total(),
               {told.monsters().begin(), told.monsters().end()},
               runTime() + told.lefttime()};
  if (before != told.dailykind()) {
    if (before) inDailyDungeon(false);
    inDailyDungeon(true);
  }
  dailyRunChanged();
  if (told.won()) dailyRunWon();
}};

const On<dungeons::DailyReward> rewardTold{[](const dungeons::DailyReward& told) {
  if (told.instype() == 0) return dailyRewardClaimed();
  dailyRewardWaits({told.instype(), told.valuetype(), told.value(), told.yb(), told.gold(), told.percentoff(),
                    told.discount()});
}};

}  // namespace

double DailyRun::lefttime() const { return std::max(endsAt - runTime(), 0.); }

std::string_view GetScoreByWaves(int wave) {
  constexpr int goldDungeon = 3;
  std::string_view grade = "B";
  for (const TableRow row : mydb_dayins_tbl)
    if (row["副本类型"] == goldDungeon && row["波数"] <= wave) grade = row["真气副本评级"];
  return grade;
}

void send_msg_20_106(int instype, Claim claim) {
  dungeons::ClaimDailyReward request;
  request.set_instype(instype);
  request.set_multiple(claim);
  send(request);
}
