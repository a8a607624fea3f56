// Hunting in the field fills the hero's bead with experience, which the player can claim once it is full.
#include "state/beads.h"

#include <algorithm>

#include "base/globals.h"
#include "practice/belongings.h"
#include "practice/money.h"
#include "practice/player.h"
#include "practice/reward_lists.h"
#include "practice/today.h"
#include "proto/dungeons.pb.h"

namespace {

const Feature beads{[](Player& player) {
  // Looked up at each call, since the capacity follows the hero's level, which can rise between
  // two kills.
  const auto capacity = [&player] { return mydb_ball_tbl[player.character.level]["经验上限"].integer(); };
  const auto claims = [&player]() -> int& { return doneToday(player.character, "beads")[0]; };
  const auto tell = [&player, claims] {
    dungeons::Bead told;
    told.set_nowexp(player.character.bead);
    told.set_daytime(claims());
    player.reply(told);
  };
  eachDay(player, tell);
  player.listen(player.slays, [=, &player](int monster) {
    if (player.instance || player.character.level < globalValue(Global::experienceBeadLevel)) return;
    // The bead takes in half of the monster's experience, plus 5% for each VIP level: 300 at VIP 4
    // give 300 * 14 / 20 = 210. The product comes before the division, since 14 / 20 alone would
    // be 0 in integers.
    const std::int64_t more = mydb_monster_tbl[monster]["Experience"].integer() * (10 + player.character.vip) / 20;
    player.character.bead = std::min(player.character.bead + more, capacity());
    tell();
  });
  player.on<dungeons::ClaimBead>([=, &player](const dungeons::ClaimBead& claim) {
    PracticeCharacter& character = player.character;
    const int mode = claim.mode();
    const TableRow row = mydb_ball_tbl[character.level];
    const bool allowed = mode < 2 || claimsThreefold(player.character.vip);
    if (claims() >= globalValue(Global::experienceBeadClaimsPerDay)) return Refusal::doneToday;
    // The limits on the mode also keep the index into the split rewards below between 0 and 2. All
    // this stands before the charge, so that a refused claim costs nothing.
    if (mode < 0 || mode > 2 || !allowed || character.bead < capacity()) return Refusal::notPossible;
    const std::vector<Stack> price = mode == 2 ? std::vector<Stack>{{ingots, row["yb消耗"]}} : std::vector<Stack>();
    if (const Refusal refusal = charge(player, price, mode == 1 ? row["金币消耗"].integer() : 0); refusal != Refusal::none)
      return refusal;
    // Must be read before the bead is emptied below. The mode sets the multiple: a bead of 5000
    // brings 5000, 10000 or 15000.
    std::vector<Stack> things{{experience, character.bead * (mode + 1)}};
    for (const Stack& item : stacksOf(Split(row["物品奖励"], "|")[mode])) things.push_back(item);  // a mode may bring none
    character.bead = 0;
    ++claims();
    reward(player, things);
    tell();
    return Refusal::none;
  });
}};

}  // namespace
