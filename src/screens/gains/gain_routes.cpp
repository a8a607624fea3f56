// The ways to an item lead to the features where it can be had.
#include <algorithm>
#include <array>
#include <cmath>

#include "base/function_gate.h"
#include "base/map.h"
#include "base/roles.h"
#include "base/screen.h"
#include "screens/gains.h"
#include "state/travel.h"

namespace {

double distance(MapCell from, MapCell to) { return std::hypot(from.x - to.x, from.y - to.y); }

// Each of the three safe cities has an NPC who offers the feature. The hero visits the one of the city where
// he would be revived; the server is asked to take him there when the walk would be longer.
void visitNpc(const Pieces& npcs) {
  constexpr int besieged = 1004;
  constexpr std::array cities{1006, 1008, 1009};
  const int here = Map_GetNowMapData().MapID;
  const TableRow map = mydb_mapinfo_tbl[here];
  const Place revival{map["ResurPointMapID"], {map["ResurPointX"], map["ResurPointY"]}};
  if (revival.mapId == besieged) return PushMsg("请至主城参加活动");
  const auto city = std::ranges::find(cities, revival.mapId);
  if (city == cities.end()) return;
  const int npcId = npcs[city - cities.begin()];
  Road road{.to = placeOfNpc(npcId), .npcId = npcId};
  const MapCell hero = PlayerPool.getHero()->logicPos;
  if (here != revival.mapId || distance(hero, road.to.cell) > distance(revival.cell, road.to.cell))
    road.flight = revival;
  travel(std::move(road));
  // So that the player sees where he goes.
  for (SlotBase* screen : screens())
    if (screen->hidesHud()) screen->close();
}

}  // namespace

void G_OpenNodeByFunID(int functionId) {
  const Cell npcs = mydb_functionopen_tbl[functionId]["挂接npc"];
  if (npcs) return visitNpc(Split(npcs, "|"));
  if (FunctionOpen.GetbOpenByFunctionId(functionId)) FunctionOpen.OpenPanelByFunctionId(functionId);
}
