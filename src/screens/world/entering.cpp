// Closes screens when something in the world needs the player's attention.
#include <array>
#include <utility>

#include "base/per_login.h"
#include "base/request_end.h"
#include "base/screen.h"
#include "engine/change.h"
#include "screens/dialogs.h"
#include "screens/world.h"
#include "state/boss_map.h"
#include "state/fighting.h"
#include "state/instance_maps.h"
#include "state/travel.h"
#include "world/map.h"
#include "world/roles.h"
#include "world/world.h"

namespace {

PerLogin<std::array<int, 3>> lastBoss;  // the last boss on this map: its kind, row and floor
PerLogin<double> awaitsMapUntil;        // run time until which the hero is expected on the map of an event

// Instances have a time limit and bosses attack at once, so all pages close and nothing covers the fight. At a boss, they stay
// open if it is the same boss as before or while a question is open, since automatic fighting walks from boss to boss.
const Listening entered = mapChanged.listen([] {
  *lastBoss = {};
  const bool isAwaited = runTime() < std::exchange(*awaitsMapUntil, 0);
  if (isAwaited || isInstanceMap(Map_GetNowMapData().MapID)) showWorld();
});
const Listening comesToBoss = bossMapChanged.listen([] {
  if (!*bossMap) return;
  const std::array boss{(*bossMap)->kind, (*bossMap)->boss, (*bossMap)->floor};
  const bool isAsked = g_GetCommonTipsBox_MainNode() || g_GetCommonTipsBox4_MainNode();
  if (changeTo(*lastBoss, boss) && !isAsked) showWorld();
});

}  // namespace

// Closes all screens but those above the others, such as notices of the server.
void showWorld() {
  turnElsewhere();
  for (SlotBase* screen : screens())
    if (const NodeRef root = screen->root();
        !isChoiceHowToRevive(*screen) && root && root->parent() == &G_UILayer() && root->z() <= 0)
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
  // Column "等级限制" is the level for everybody, "进入等级" the one for heroes whom an event sends there. One may be missing.
  if (isTooHard(map) || PlayerPool.getHero()->dwLevel < map["进入等级|dwEnterLevel"])
    return PushMsg("进入" + std::string(shownName(map["MapName"])) + "地图等级不足");
  showWorld();
  travel({.to = place, .arrive = fightHere});
}
