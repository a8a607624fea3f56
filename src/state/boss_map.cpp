#include "state/boss_map.h"

#include "base/messages.h"
#include "base/text.h"
#include "proto/logic.pb.h"
#include "proto/shop.pb.h"
#include "state/dungeons.h"

namespace {

// As long as the server says, or else as long as the boss's instance lasts.
int secondsFor(const logic::OnBossMap& told) {
  if (told.seconds() > 0 || told.shamroom()) return told.seconds();
  return mydb_instanceinfo_tbl[mydb_boss_tbl[told.boss()]["个人BOSS副本编号|BossInst"]]["副本时间|TimeLong"] /
         1000;
}

const On<logic::OnBossMap> onMap{[](const logic::OnBossMap& told) {
  bossMap->reset();
  bossMapChanged();  // each is another place, also on the same map
  if (!told.kind() && !told.shamroom()) return;
  const int seconds = secondsFor(told);
  *bossMap =
      BossMap{told.kind(), told.boss(), told.floor(), told.shamroom(), seconds > 0 ? runTime() + seconds : 0};
  bossMapChanged();
}};

const On<logic::BossDamage> hurt{[](const logic::BossDamage& told) {
  const auto read = [](const logic::BossDamage::Player& player) {
    return BossDamage::Player{asc2utf(player.szname()), static_cast<double>(player.damage())};
  };
  BossDamage damage{read(told.myinfo()), {}, told.bossid()};
  for (const auto& player : told.infos()) damage.Infos.push_back(read(player));
  bossHurt(damage);
}};

const On<logic::BossDrops> drops{
    [](const logic::BossDrops& told) { g_FakeBossPlayItemFly({told.itemid().begin(), told.itemid().end()}); }};

}  // namespace

void SendMsg_4_35() { send(shop::MoveTo()); }
void send_msg_2_77() { send(logic::GoToMainCity()); }
