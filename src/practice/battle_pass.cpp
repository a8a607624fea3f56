/*
 * Keeps the level, points and claimed rewards of each player's battle pass in one saved map, and
 * clears it when a new edition begins. Payments and other features bring points through
 * earnPassPoints(), which turns them into levels. A claim is checked against the level and, on the
 * second track, against the paid upgrade, and is then recorded in the same map. Changes end in
 * tell(), which sends the whole state to the client.
 */
#include "practice/battle_pass.h"

#include "practice/editions.h"
#include "practice/player.h"
#include "practice/recharges.h"
#include "practice/reward_lists.h"
#include "proto/activities.pb.h"
#include "state/activities.h"
#include "state/battle_pass.h"

namespace {

// The keys of what is saved. Claims have keys from 1000 on, by track and level.
constexpr int advanced = 0, level = 1, points = 2;
// Level 12 has key 1012 on track 0 and 2012 on track 1. Levels must stay below 1000, or the tracks
// would overlap and tell() would read wrong levels.
int keyOf(int level, int track) { return 1000 * (track + 1) + level; }

std::map<int, int>& passOf(Player& player) {
  std::map<int, int>& kept = player.character.grown["battle pass"];
  keptFrom(fromBefore(player.character, 12), kept, level);
  keptFrom(fromBefore(player.character, 220), kept, points);
  return kept;
}

bool isOpen() {
  for (const TableRow activity : mydb_huodongzhu_tbl)
    if (menuOf(activity.key()) == ActivityMenu::DragonWarfare) return !battlePassIsOver(activity.key());
  return false;
}

void tell(Player& player) {
  if (newEditionSinceLastCall(player.character, "battle pass")) player.character.grown["battle pass"].clear();
  std::map<int, int>& kept = passOf(player);
  activities::BattlePass told;
  told.set_curlevel(kept[level]);
  told.set_curpoint(kept[points]);
  told.set_curjifen(fromBefore(player.character, 260));
  told.set_isopen(isOpen());
  told.set_kingorderflag(kept[advanced]);
  for (const auto& [key, claimed] : kept)
    if (key >= 1000 && claimed) {
      if (key < 2000) told.add_elite(key % 1000);
      else told.add_king(key % 1000);
    }
  player.reply(told);
}

const Feature battlePass{[](Player& player) {
  eachDay(player, [&player] { tell(player); });
  player.on<activities::BattlePassClaim>([&player](const activities::BattlePassClaim& request) {
    std::map<int, int>& kept = passOf(player);
    if (request.level() > kept[level] || (request.track() && !kept[advanced])) return Refusal::notPossible;
    // Marks the claim and reads the old mark in one step, before the reward is given, so a
    // repeated request finds 1 and is refused.
    if (std::exchange(kept[keyOf(request.level(), request.track())], 1)) return Refusal::alreadyHad;
    reward(player, stacksOf(mydb_shenlong_tbl[request.level()][request.track() ? "高级奖励" : "普通奖励"]));
    tell(player);
    return Refusal::none;
  });
  player.listen(player.pays, [&player](const Payment& payment) {
    constexpr int passKind = 6, ingotsForAPoint = 10;
    if (payment.kind == passKind) {
      passOf(player)[advanced] = 1;
      tell(player);  // closes the offer, which would cover the lines about what it brings
      reward(player, stacksOf(mydb_shenlong_tbl[1]["进阶奖励"]));
    }
    earnPassPoints(player, broughtBy(payment, player.character, ingotsForAPoint));
  });
}};

}  // namespace

void earnPassPoints(Player& player, int earned) {
  std::map<int, int>& kept = passOf(player);
  if (isOpen()) kept[points] += earned;
  // One gain can bring several levels. If the next level needs 100 of 250 points, 150 remain for
  // the one after it. A missing row ends the climb, and further points stay unused.
  for (TableRow next; (next = mydb_shenlong_tbl[kept[level] + 1]) && next["升级点数"] <= kept[points]; ++kept[level])
    kept[points] -= int(next["升级点数"]);
  tell(player);
}
