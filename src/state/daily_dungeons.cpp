/*
 * Keeps the state of a daily run as the server reports it, announces changes and victory, and
 * passes on the reward that waits. Being told of kind 0 clears just the kind and the victory, so
 * the other figures of the last run stay readable. Amounts and prices are worked out from the
 * reward when asked.
 */
#include "state/daily_dungeons.h"

#include <algorithm>

#include "base/messages.h"
#include "proto/dungeons.pb.h"
#include "state/amounts.h"

namespace {

const On<dungeons::DailyRun> runTold{[](const dungeons::DailyRun& told) {
  if (told.dailykind() == 0) {
    dailyRun->dailyKind = 0;
    dailyRun->won = false;
    return dailyRunChanged();
  }
  // Must be found before the run is overwritten; repeated reports of a victory then raise
  // dailyRunWon only once.
  const bool isNews = told.won() && !dailyRun->won;
  *dailyRun = {told.dailykind(),
               told.prizetype(),
               countOf(told.nowwave()),
               countOf(told.maxwave()),
               amountTold(told.prizeungot()),
               countOf(told.killed()),
               countOf(told.total()),
               {told.monsters().begin(), told.monsters().end()},
               runTime() + told.lefttime(),
               told.won()};
  dailyRunChanged();
  if (isNews) dailyRunWon();
}};

const On<dungeons::DailyReward> rewardTold{[](const dungeons::DailyReward& told) {
  if (!told.instype() || !told.valuetype()) return dailyRewardClaimed();  // claimed, even if the dungeon is still named
  constexpr std::int64_t most = 1'000'000'000'000;  // far beyond any reward, but small enough to be multiplied
  dailyRewardWaits({told.instype(), told.valuetype(), std::clamp<std::int64_t>(told.value(), 0, most), amountTold(told.yb()),
                    amountTold(told.gold()), std::clamp(told.percentoff(), 0, 1'000'000), std::min<double>(told.discount(), 10)});
}};

}  // namespace

double DailyRun::lefttime() const { return std::max(endsAt - runTime(), 0.); }

std::int64_t DailyReward::amount(Claim claim) const {
  // Claims count from 0, hence the + 1: thrice is 2, so a value of 100 gives 300.
  const std::int64_t plain = value * (claim + 1);
  return plain + partOf(plain, std::max(percentoff, 0));
}
std::int64_t DailyReward::goldPrice() const { return partOf(gold, 10'000 - std::clamp(percentoff, 0, 10'000)); }
std::int64_t DailyReward::ingotPrice() const {
  // The clamp keeps the price from turning negative or growing. A price of 200 with a discount of
  // 8 then comes to 160, with fractions cut off.
  const std::int64_t price = partOf(yb, 10'000 - std::clamp(percentoff, 0, 10'000));
  return discount > 0 ? static_cast<std::int64_t>(discount * static_cast<double>(price) * 0.1) : price;
}

std::string_view goldGrade(std::int64_t earned) {
  constexpr int goldDungeon = 3;
  double sum = 0;
  std::string_view grade;
  // Adds up the waves until they cover what was earned: if they pay 100 and 200, 250 earns the
  // second grade. Earning more than all waves pay leaves the last grade.
  for (const TableRow wave : mydb_dayins_tbl) {
    if (wave["副本类型"] != goldDungeon) continue;
    grade = wave["真气副本评级"];
    if ((sum += wave["奖励数值"]) >= static_cast<double>(earned)) break;
  }
  return grade;
}

Sent send_msg_20_106(int instype, Claim claim) {
  dungeons::ClaimDailyReward request;
  request.set_instype(instype);
  request.set_multiple(claim);
  return send(request);
}
