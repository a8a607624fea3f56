#include "state/boss_map.h"

#include "base/messages.h"
#include "base/text.h"
#include "base/world.h"
#include "proto/logic.pb.h"
#include "proto/shop.pb.h"

namespace {

const Listening left = mapEntered.listen([] {
  if (std::exchange(*bossMap, std::nullopt)) bossMapChanged();
});

const On<logic::OnBossMap> onMap{[](const logic::OnBossMap& told) {
  *bossMap = BossMap{told.kind(), told.boss(), told.floor(), told.shamroom(),
                     told.seconds() > 0 ? runTime() + told.seconds() : 0};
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
