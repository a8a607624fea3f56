// What gives way to the world.
#include <array>
#include <utility>

#include "base/map.h"
#include "base/per_login.h"
#include "base/request_end.h"
#include "base/roles.h"
#include "base/screen.h"
#include "base/world.h"
#include "screens/dialogs.h"
#include "screens/world.h"
#include "state/boss_map.h"
#include "state/fighting.h"
#include "state/instance_maps.h"
#include "state/travel.h"

namespace {

PerLogin<std::array<int, 3>> lastBoss;  // on this map: its kind, row and floor
PerLogin<double> awaitsMapUntil;        // that of an event, in run time

// In an instance time runs, and bosses strike at once: all pages close, so that nothing lies over the fight. Before a boss they
// stay open if it is the same as before, or while a question is open: automatic fighting walks from boss to boss.
const Listening entered = mapChanged.listen([] {
  *lastBoss = {};
  if (isInstanceMap(Map_GetNowMapData().MapID) || runTime() < *awaitsMapUntil) showWorld();
});
const Listening comesToBoss = bossMapChanged.listen([] {
  if (!*bossMap) return;
  const std::array boss{(*bossMap)->kind, (*bossMap)->boss, (*bossMap)->floor};
  const bool isAsked = g_GetCommonTipsBox_MainNode() || g_GetCommonTipsBox4_MainNode();
  if (std::exchange(*lastBoss, boss) != boss && !isAsked) showWorld();
});

}  // namespace

// What stands above all screens, as a notice of the server does, stays.
void showWorld() {
  turnElsewhere();
  for (SlotBase* screen : screens())
    if (const NodeRef root = screen->root(); !isChoiceHowToRevive(*screen) && root && root->parent() == &G_UILayer() && root->z() <= 0)
      screen->close();
}

void showNextMap() {
  constexpr double soon = 5;
  *awaitsMapUntil = runTime() + soon;
}

void goHunting() {
  g_RecommendHangUp();
  showWorld();
}
void goToEvent(const Place& place) {
  const TableRow map = mydb_mapinfo_tbl[place.mapId];
  if (!map) return;
  // "等级限制" is the level that a map asks of everybody, "进入等级" the one of those whom an event sends there. Tables may have only one.
  if (isTooHard(map) || PlayerPool.getHero()->dwLevel < map["进入等级|dwEnterLevel"])
    return PushMsg("进入" + std::string(shownName(map["MapName"])) + "地图等级不足");
  showWorld();
  travel({.to = place, .arrive = fightHere});
}
