// Every skill that the hero casts gathers battle will.
#include <algorithm>

#include "practice/player.h"
#include "proto/fight.pb.h"
#include "state/battle_will.h"

namespace {

constexpr int gathersEachTime = 5, growsEachTime = 8;
constexpr double staysAwake = 20;  // seconds

// Casting fills gathered while the will is asleep and grown while it is awake. Neither is written
// to the character here.
struct Will {
  int gathered = 0, grown = 0;
  double awakeUntil = 0;
};

void tell(Player& player, const Will& will) {
  fight::BattleWill told;
  told.set_zhanyival(will.grown);
  told.set_zhanyiangerval(will.gathered);
  told.set_awake(will.awakeUntil > runTime());
  told.set_bzhanyieff(will.gathered >= BattleWill().full());
  player.reply(told);
}

const Feature battleWill{[](Player& player) {
  const auto will = std::make_shared<Will>(Will{.gathered = fromBefore(player.character, 60)});
  tell(player, *will);
  player.listen(player.casts, [will, &player](int, int, MapCell) {
    if (will->awakeUntil > runTime()) will->grown = std::min(will->grown + growsEachTime, BattleWill().stageStarts(3));
    else will->gathered = std::min(will->gathered + gathersEachTime, BattleWill().full());
    tell(player, *will);
  });
  player.on<fight::AskBattleWill>([will, &player](const fight::AskBattleWill&) { tell(player, *will); });
  player.on<fight::CastBattleWill>([will, &player](const fight::CastBattleWill& cast) {
    // A cast that comes too early or from a fallen hero only gets the present state as its answer.
    if (will->gathered < BattleWill().full() || player.hero.nnowhp() == 0) return tell(player, *will);
    *will = {.gathered = 0, .awakeUntil = runTime() + staysAwake};
    // This event also reaches the listener above. The will must already be awake by then, so that
    // this cast raises grown instead of gathered.
    player.casts(cast.skillrow(), static_cast<int>(cast.target()), {cast.dstx(), cast.dsty()});
  });
  player.every(1, [will, &player] {
    // An awakeUntil of 0 means asleep. Resetting it makes the end of the awake time be told once,
    // not every second.
    if (will->awakeUntil == 0 || will->awakeUntil > runTime()) return;
    *will = {.gathered = 0};
    tell(player, *will);
  });
}};

}  // namespace
