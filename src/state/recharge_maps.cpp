#include "state/recharge_maps.h"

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
  std::vector<RechargeBoss> bosses;
  for (const auto& boss : told.bosses()) bosses.push_back({boss.itemid(), boss.itemcount()});
  rechargeBossesTold(bosses);
}};

}  // namespace

void send_msg_chongzhimapRank() { send(pavilion::QueryRechargeRanks()); }
void send_msg_chongzhimapBoss() { send(pavilion::QueryRechargeBosses()); }
