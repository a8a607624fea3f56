/*
 * Asks for the ranking and the bosses of the recharge maps, and hands on the answers. The ranking
 * stays in rechargeRanks, while the bosses reach only the listeners of the event.
 */
#include "state/recharge_maps.h"

#include <algorithm>

#include "base/messages.h"
#include "base/text.h"
#include "proto/pavilion.pb.h"

namespace {

const On<pavilion::RechargeRanks> ranksTold{[](const pavilion::RechargeRanks& told) {
  rechargeRanks->clear();
  for (const auto& player : told.players()) rechargeRanks->push_back({asc2utf(player.szname()), player.nval()});
  rechargeRanksTold();
}};
const On<pavilion::RechargeBosses> bossesTold{[](const pavilion::RechargeBosses& told) {
  // Thirty days in seconds, 2,592,000. A negative count becomes 0, which means that the boss is
  // there.
  constexpr int longest = 30 * 24 * 60 * 60;
  std::vector<RechargeBoss> bosses;
  for (const auto& boss : told.bosses()) bosses.push_back({boss.itemid(), std::clamp(boss.itemcount(), 0, longest)});
  rechargeBossesTold(bosses);
}};

}  // namespace

void send_msg_chongzhimapRank() { send(pavilion::QueryRechargeRanks()); }
void send_msg_chongzhimapBoss() { send(pavilion::QueryRechargeBosses()); }
