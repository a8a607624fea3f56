// The draw for elite tokens of the practice world.
#include "state/elite_bounty.h"

#include "base/globals.h"
#include "base/random.h"
#include "practice/belongings.h"
#include "practice/changes.h"
#include "practice/player.h"
#include "practice/today.h"
#include "proto/festivals.pb.h"
#include "state/known_items.h"

namespace {

// The tokens held and the draws made today are told together, after each draw and whenever the
// number of tokens changes.
const Feature eliteBountyOf{[](Player& player) {
  // Asks for today's count at each use instead of keeping a reference from an earlier day.
  const auto drawn = [&player]() -> int& { return doneToday(player.character, "elite draws")[0]; };
  const auto tell = [&player, drawn] {
    festivals::EliteState state;
    state.set_curtokennum(static_cast<int>(held(player.character, items::eliteToken)));
    state.set_daydrawtimes(drawn());
    player.reply(state);
  };
  constexpr int atFirst = 60;
  // The mark is saved with the character, so the first tokens are given only once.
  if (!std::exchange(player.character.grown["elite draws"][1], 1))
    give(player.character, {items::eliteToken, fromBefore(player.character, atFirst)});
  eachDay(player, tell);
  tellWhenever(
      player, [&player] { return held(player.character, items::eliteToken); }, tell);  // they can also be sold or given away
  player.on<festivals::DrawElite>([&player, drawn, tell](const auto&) {
    if (drawn() >= globalValue(Global::bountiesPerDay)) return Refusal::doneToday;
    // Charged before the draw is counted: a player who cannot pay loses no draw.
    if (const Refusal refusal = charge(player, {{items::eliteToken, globalValue(Global::tokensPerBounty)}});
        refusal != Refusal::none)
      return refusal;
    ++drawn();
    // Rows are numbered from 1, and the same number tells the client which prize was drawn.
    const int prize = randomNumber(1, static_cast<int>(mydb_jingyinggold_tbl.size()));
    const TableRow row = mydb_jingyinggold_tbl[prize];
    festivals::EliteDrawn answer;
    answer.set_prize(prize);
    reward(player, {{row["奖励id"], row["奖励数量"]}});
    player.reply(answer);
    tell();
    return Refusal::none;
  });
}};

}  // namespace
