// The stages of break-sky in the practice world.
#include "state/break_sky.h"

#include "base/random.h"
#include "practice/arena.h"
#include "practice/belongings.h"
#include "practice/bosses.h"
#include "practice/editions.h"
#include "practice/player.h"
#include "practice/reward_lists.h"
#include "proto/dungeons.pb.h"
#include "proto/festivals.pb.h"

namespace {

// Returns the prizes that the stage's card shows. They change once the hero has won the stage often enough.
std::vector<Stack> prizesOf(const TableRow& stage, int timesBefore) {
  // A chance is counted in ten-thousandths.
  constexpr int whole = 10'000;
  // The win in progress isn't counted yet: with a limit of 3, the wins with 0, 1 and 2 before them
  // draw from the first list and the fourth from the second.
  const bool usedUp = timesBefore >= stage["限制次数"];
  std::vector<Stack> prizes = stacksOf(stage[usedUp ? "展示道具2" : "展示道具"], ":");
  // These lists are given as they stand. The test for an empty list must also come before
  // prizes[0] is read.
  if (usedUp || stage.key() == breakSkyForBadges || prizes.empty()) return prizes;
  // In the first list, the count of the first prize is its chance and no amount. A count of 2500
  // gives one piece in a quarter of the wins; the exchange leaves the 1 behind.
  const bool lucky = randomNumber(1, whole) <= std::exchange(prizes[0].count, 1);
  if (!lucky) prizes.erase(prizes.begin());
  return prizes;
}

const Feature breakSkyStages{[](Player& player) {
  const auto tell = [&player](std::optional<int> stage, bool won = false) {
    if (newEditionSinceLastCall(player.character, "break-sky")) player.character.grown["break-sky"].clear();
    dungeons::BreakSky told;
    if (stage) told.set_stage(*stage);
    if (won) told.set_won(true);
    // Every stage is told, with 0 for those never won.
    for (const TableRow row : mydb_chuangtianguan_tbl)
      (*told.mutable_times())[row.key()] = player.character.grown["break-sky"][row.key()];
    player.reply(told);
  };
  player.on<festivals::QueryBreakSky>([tell](const auto&) { tell({}); });
  player.on<festivals::EnterBreakSky>([&player, tell](const festivals::EnterBreakSky& request) {
    const int stage = request.stage();
    const TableRow row = mydb_chuangtianguan_tbl[stage];
    // An unknown stage is refused before anything is charged.
    if (!row) return Refusal::notPossible;
    if (const Refusal refusal = charge(player, {{row["物品"], row["数量"]}}); refusal != Refusal::none) return refusal;
    arenaOf(player).begin({.instance = row["副本"],
                           .waves = 1,
                           .withBoss = true,
                           .boss = bossOfStages(shownName(bossOfBreakSky(row)["BOSS名称|BossName"])),
                           .wins =
                               [&player, tell, row] {
                                 // The postfix increment hands over the wins before this one and
                                 // counts this one, so that the next line already tells the new
                                 // number.
                                 reward(player, prizesOf(row, player.character.grown["break-sky"][row.key()]++));
                                 tell(row.key(), true);
                               },
                           .left = [tell] { tell(0); }});
    tell(stage);
    return Refusal::none;
  });
}};

}  // namespace
