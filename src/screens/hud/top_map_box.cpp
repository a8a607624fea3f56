/*
 * Keeps the map box in step with the hero: map name, coordinates, safe or fighting zone, clock and
 * battery. followHero() compares the hero's place with the last one written and rewrites the texts
 * only after a move, but checks for a change of zone before that.
 */
#include "screens/hud/top_map_box.h"

#include <algorithm>

#include "base/colours.h"
#include "base/record.h"
#include "base/screen_stack.h"
#include "base/server_clock.h"
#include "base/settings.h"
#include "base/text.h"
#include "engine/change.h"
#include "screens/maps.h"
#include "state/contests.h"
#include "state/instance_maps.h"
#include "state/spring_race.h"
#include "world/roles.h"

namespace {

void openMap() {
  const int mark = Map_GetNowMapData().nSpecialMark;
  if (mark == MapMark::killingFields || mark == MapMark::martialContest) return PushMsg("该活动无法开启小地图");
  PushUI(UI_WorldMap());
}

}  // namespace

MapBox::MapBox(const Widgets& bar) : bar(bar) { bar.onTap("map", openMap); }

void MapBox::followHero() {
  const MapData& now = Map_GetNowMapData();
  const MapCell at = PlayerPool.getHero()->logicPos;
  if (now.MapID == 0) return;
  const bool safe = Map_GetNowMapBlock(at.x, at.y) == safeZone;
  const bool travels = !G_MsgLayer().visible();  // no messages are shown while the hero changes maps
  // While the hero travels, stoodSafe keeps its old value, so the change is reported once messages
  // are visible again, even if he stands still by then. The first reading has nothing to compare
  // with and counts as no change.
  const bool hasChanged = !travels && std::exchange(stoodSafe, safe).value_or(safe) != safe;
  if (hasChanged && !isInstanceMap(now.MapID))  // no other players attack the hero in an instance
    PushMsg(safe ? "您已进入安全区" : "您已进入战斗区，请小心其他玩家");
  if (now.MapID == map && at == cell) return;
  if (changeTo(map, now.MapID)) bar.write("map name", plainText(now.MapName));
  cell = at;
  // Needs the new cell, so it comes after the assignment above.
  if (now.nSpecialMark == MapMark::springRace) takeRaceRune(cell);
  else takeRune(cell);
  const std::string_view colour = safe ? COLOR_RICH::Green : COLOR_RICH::Red;
  bar.write("zone", markup(20, colour, safe ? "安全区 " : "战斗区 "));
  bar.write("coordinates", markup(20, colour, std::to_string(cell.x) + "," + std::to_string(cell.y)));
}

void MapBox::tellTime() const {
  bar.write("clock", formatTime(server.ofDay(), "[hh]:[mm]"));
  bar.showIf(UtiltityTool.targetPlatform != Platform::windows, "charge");
}

void MapBox::tellCharge(const std::string& device) const {
  const std::string charge = readRecord(device)["battery"];
  const bool known = !charge.empty() && charge != "-1";
  // A charge of 45 fills 0.45 of the width; an unknown one is drawn as full.
  bar.widget("charge fill")->setScale(known ? std::clamp(Cell(charge) / 100, 0., 1.) : 1, 1);
}
