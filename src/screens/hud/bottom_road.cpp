/*
 * Shows whether the hero fights or walks automatically, and offers the flight to his goal. The
 * constructor draws the shoe, ties it to g_AutoMissionFly() and calls update() once; later calls
 * of update() read the fight and the road afresh, as nothing is kept between them.
 */
#include "screens/hud/bottom_road.h"

#include "base/screen_stack.h"
#include "base/tables.h"
#include "screens/hud.h"
#include "screens/kit/glow.h"
#include "screens/kit/hud_icon.h"
#include "screens/sieges.h"
#include "state/daily_times.h"
#include "state/fighting.h"
#include "state/travel.h"
#include "world/roles.h"

namespace {

bool canBeFlownTo(int mapId) {
  const int kind = mydb_mapinfo_tbl[mapId]["特殊地图标示|nSpecialMark"];
  return kind != 1 && kind != 37 && kind != 50;
}

}  // namespace

void g_AutoMissionFly() {
  constexpr int spent = 20011;
  // Checks the road again at the tap, since it may have ended after update() showed the shoe.
  if (!roadAhead() || siegeForbids()) return;
  if ((*VIP_RightTimes)[VIP_RIGHT::VR_FLYING].usedUp()) return PushMsg(spent);
  flyAhead();
}

RoadMarks::RoadMarks(Widgets& hud) : hud(hud) {
  drawIcon(hud, "shoe", "shoe", "传送");
  hud.onTap("shoe", g_AutoMissionFly);
  update();
}

void RoadMarks::update() {
  const std::shared_ptr<const Road> road = roadAhead();
  const bool fights = g_getPlayerFightStatu();
  // Fighting takes precedence: with a road as well, the mark tells of the fight, and shoe and hint
  // stay hidden.
  hud.showIf(fights || road, "mark");
  hud.showIf(!fights && road && road->shoe == Road::offered && canBeFlownTo(road->to.mapId), "shoe");
  constexpr int fliesToBosses = 3;  // the VIP level from which the hero can fly to bosses
  hud.showIf(!fights && road && road->shoe == Road::keptForVips && PlayerPool.getHero()->VIPLevel < fliesToBosses, "vip hint");
  const bool drawn = replaceStill(hud.widget("mark"), fights ? 45042 : 45043);  // the animation contains the words
  hud.write("mark text", drawn ? "" : fights ? "自动战斗中" : "自动寻路中");
}
