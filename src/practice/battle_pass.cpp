#include "state/battle_pass.h"

#include "practice/player.h"
#include "practice/reward_lists.h"
#include "proto/activities.pb.h"
#include "state/shop.h"

namespace {

constexpr int advanced = 0;  // what is kept; claims are 1000 and more, by track and level
int keyOf(int level, int track) { return 1000 * (track + 1) + level; }

const Feature battlePass{[](Player& player) {
  const auto kept = [&player]() -> std::map<int, int>& { return player.character.grown["battle pass"]; };
  const auto tell = [&player, kept] {
    activities::BattlePass told;
    told.set_curlevel(12);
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
    int& claimed = kept()[keyOf(request.level(), request.track())];
    if (!std::exchange(claimed, 1))
      reward(player, stacksOf(mydb_shenlong_tbl[request.level()][request.track() ? "高级奖励" : "普通奖励"]));
    tell();
  });
  player.listen(paymentWanted, [kept, tell](const Payment& payment) {
    constexpr int passKind = 6;
    if (payment.kind != passKind) return;
    kept()[advanced] = 1;
    tell();
  });
}};

}  // namespace
