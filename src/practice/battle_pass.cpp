#include "state/battle_pass.h"

#include "practice/player.h"
#include "practice/reward_lists.h"
#include "proto/activities.pb.h"
#include "state/shop.h"

namespace {

constexpr int reached = 12;  // level
constexpr int advanced = 0;  // what is kept; claims are 1000 and more, by track and level
int keyOf(int level, int track) { return 1000 * (track + 1) + level; }

const Feature battlePass{[](Player& player) {
  const auto kept = [&player]() -> std::map<int, int>& { return player.character.grown["battle pass"]; };
  const auto tell = [&player, kept] {
    activities::BattlePass told;
    told.set_curlevel(reached);
    told.set_curpoint(220);
    told.set_curjifen(260);
    told.set_isopen(true);
    told.set_kingorderflag(kept()[advanced]);
    for (const auto& [key, claimed] : kept())
      if (key >= 1000 && claimed) key < 2000 ? told.add_elite(key % 1000) : told.add_king(key % 1000);
    player.reply(told);
  };
  tell();
  player.on<activities::BattlePassClaim>([&player, kept, tell](const activities::BattlePassClaim& request) {
    if (request.level() > reached || (request.track() && !kept()[advanced])) return Refusal::notPossible;
    if (std::exchange(kept()[keyOf(request.level(), request.track())], 1)) return Refusal::alreadyHad;
    reward(player, stacksOf(mydb_shenlong_tbl[request.level()][request.track() ? "高级奖励" : "普通奖励"]));
    tell();
    return Refusal::none;
  });
  player.listen(player.pays, [kept, tell](const Payment& payment) {
    constexpr int passKind = 6;
    if (payment.kind != passKind) return;
    kept()[advanced] = 1;
    tell();
  });
}};

}  // namespace
