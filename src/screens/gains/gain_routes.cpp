// Leads the player to features that give an item that he lacks.
#include <algorithm>
#include <array>
#include <cmath>

#include "base/screen.h"
#include "screens/gains.h"
#include "screens/items.h"
#include "screens/shop.h"
#include "screens/skills.h"
#include "screens/world.h"
#include "state/features.h"
#include "state/function_gate.h"
#include "state/known_maps.h"
#include "state/known_rows.h"
#include "state/shop.h"
#include "state/travel.h"
#include "world/map.h"
#include "world/roles.h"

namespace {

double distance(MapCell from, MapCell to) { return std::hypot(from.x - to.x, from.y - to.y); }

// Sends the hero to an NPC who offers a feature. There is one in each of the three safe cities; the hero goes to the city in
// which he would be revived. If the revival point is closer to the NPC than the hero is, the server is asked to take him there
// first.
void visitNpc(const Pieces& npcs) {
  constexpr std::array cities{maps::mainCity, maps::blackFerry, maps::oldCity};
  const int here = Map_GetNowMapData().MapID;
  const TableRow map = mydb_mapinfo_tbl[here];
  const Place revival{map["ResurPointMapID"], {map["ResurPointX"], map["ResurPointY"]}};
  const auto city = std::ranges::find(cities, revival.mapId);
  if (city == cities.end()) return PushMsg("请至主城参加活动");
  const int npcId = npcs[city - cities.begin()];
  if (!knowsRow(mydb_npcgen_tbl, "npcgen", npcId)) return tellNotAvailable();
  Road road{.to = placeOfNpc(npcId), .npcId = npcId};
  const MapCell hero = PlayerPool.getHero()->logicPos;
  if (here != revival.mapId || distance(hero, road.to.cell) > distance(revival.cell, road.to.cell)) road.flight = revival;
  showWorld();  // first, as an NPC beside the hero talks at once
  travel(std::move(road));
}

// Opens the mall for the item in the item window, if it is open.
void goToMall() {
  const int item = g_getNowSelectItemId();
  const Cell fixed = mydb_quickpurchase_tbl[item]["商品ID"];
  if (fixed && knowsRow(mydb_shopmall_tbl, "shopmall", fixed)) return buyAtOnce(fixed);
  const TableRow goods = ShopMall_tbl_index(item);
  PushUI(UI_shopMain(goods["货币类型|btPriceType"] == priceInHonour ? honourGoods : mall, item));
}

// Features that only an NPC offers.
template <FunctionId function>
NodeRef visit() {
  const Cell npcs = mydb_functionopen_tbl[function]["挂接npc"];
  if (npcs) visitNpc(Split(npcs, "|"));
  else tellNotAvailable();
  return {};
}
const FunctionOpener envoy{features::equipmentEnvoy, visit<features::equipmentEnvoy>},
    worship{features::homage, visit<features::homage>};

}  // namespace

void G_OpenNodeByFunID(FunctionId function) {
  const Cell npcs = mydb_functionopen_tbl[function]["挂接npc"];
  if (npcs) return visitNpc(Split(npcs, "|"));
  if (function == features::shoppingMall) return goToMall();
  // The way that is called "skills" leads to the dragon veins, the first tab of the skills' page.
  FunctionOpen.OpenPanelByFunctionId(function, function == features::skills ? std::optional<int>(dragonVeins) : std::nullopt);
}
