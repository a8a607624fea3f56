// The draw for elite tokens of the practice world.
#include "state/elite_bounty.h"

#include "base/random.h"
#include "practice/belongings.h"
#include "practice/player.h"
#include "proto/festivals.pb.h"

namespace {

constexpr int token = 710393;

const Feature eliteBountyOf{[](Player& player) {
  const auto tell = [&player] {
    festivals::EliteState state;
    state.set_curtokennum(static_cast<int>(held(player.character, token)));
    state.set_daydrawtimes(player.character.grown["elite draws"][0]);
    player.reply(state);
  };
  constexpr int atFirst = 60;
  if (!player.character.grown["elite draws"].contains(1)) {
    player.character.grown["elite draws"][1] = 1;
    give(player.character, {token, atFirst});
  }
  tell();
  player.on<festivals::DrawElite>([&player, tell](const auto&) {
    int& drawn = player.character.grown["elite draws"][0];
    festivals::EliteDrawn answer;
    if (drawn < globalValue(570) && spend(player, {{token, globalValue(568)}})) {
      ++drawn;
      const int prize = randomNumber(1, static_cast<int>(mydb_jingyinggold_tbl.size()));
      const TableRow row = mydb_jingyinggold_tbl[prize];
      answer.set_prize(prize);
      reward(player, {{row["奖励id"], row["奖励数量"]}});
    }
    player.reply(answer);
    tell();
  });
}};

}  // namespace
