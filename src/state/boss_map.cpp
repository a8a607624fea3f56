#include "state/boss_map.h"

#include "base/messages.h"
#include "base/text.h"
#include "proto/logic.pb.h"
#include "proto/shop.pb.h"
#include "state/dungeons.h"
#include "state/known_rows.h"
#include "world/roles.h"

namespace {

// The time that the hero has: as long as the server says, or else as long as the boss's instance lasts.
int secondsFor(const logic::OnBossMap& told) {
  if (told.seconds() > 0 || told.shamroom()) return told.seconds();
  return mydb_instanceinfo_tbl[mydb_boss_tbl[told.boss()]["个人BOSS副本编号|BossInst"]]["副本时间|TimeLong"] / 1000;
}

const On<logic::OnBossMap> onMap{[](const logic::OnBossMap& told) {
  bossMap->reset();
  bossMapChanged();  // each message means another place, even on the same map
  if (!told.kind() && !told.shamroom()) return;
  if (told.boss()) knowsRow(mydb_boss_tbl, "boss", told.boss());
  const int seconds = secondsFor(told);
  *bossMap = BossMap{told.kind(), told.boss(), told.floor(), told.shamroom(), seconds > 0 ? runTime() + seconds : 0};
  bossMapChanged();
}};

const On<logic::BossDamage> hurt{[](const logic::BossDamage& told) {
  const std::string hero = PlayerPool.getHero()->fullname;
  BossDamage damage{{hero, static_cast<double>(told.myinfo().damage())}, {}, told.bossid()};
  for (const auto& player : told.infos()) {
    damage.Infos.push_back({asc2utf(player.szname()), static_cast<double>(player.damage())});
    if (!told.has_myinfo() && damage.Infos.back().szName == hero) damage.myInfo = damage.Infos.back();
  }
  bossHurt(damage);
}};

const On<logic::BossDrops> drops{
    [](const logic::BossDrops& told) { g_FakeBossPlayItemFly({told.itemid().begin(), told.itemid().end()}); }};

}  // namespace

void leaveBossMap() { send(shop::MoveTo()); }
void send_msg_2_77() { send(logic::GoToMainCity()); }
