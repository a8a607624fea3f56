// The stages of break-sky in the practice world.
#include "state/break_sky.h"

#include "practice/arena.h"
#include "practice/belongings.h"
#include "practice/editions.h"
#include "practice/money.h"
#include "practice/player.h"
#include "proto/dungeons.pb.h"
#include "proto/festivals.pb.h"

namespace {

const Feature breakSkyStages{[](Player& player) {
  const auto tell = [&player](std::optional<int> stage) {
    if (beginsAnew(player.character, "break-sky")) player.character.grown["break-sky"].clear();
    dungeons::BreakSky told;
    if (stage) told.set_stage(*stage);
    for (const TableRow row : mydb_chuangtianguan_tbl)
      (*told.mutable_times())[row.key()] = player.character.grown["break-sky"][row.key()];
    player.reply(told);
  };
  player.on<festivals::QueryBreakSky>([tell](const auto&) { tell({}); });
  player.on<festivals::EnterBreakSky>([&player, tell](const festivals::EnterBreakSky& request) {
    const int stage = request.stage();
    const TableRow row = mydb_chuangtianguan_tbl[stage];
    if (!row) return Refusal::notPossible;
    if (const Refusal refusal = charge(player, {{row["物品"], row["数量"]}}); refusal != Refusal::none) return refusal;
    arenaOf(player).begin({.instance = row["副本"],
                           .waves = 1,
                           .withBoss = true,
                           .wins =
                               [&player, row] {
                                 ++player.character.grown["break-sky"][row.key()];
                                 reward(player, {{gold, 50'000}});
                               },
                           .left = [tell] { tell(0); }});
    tell(stage);
    return Refusal::none;
  });
}};

}  // namespace
