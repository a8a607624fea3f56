#include "state/travel.h"

#include <algorithm>

#include "base/fighting.h"
#include "base/map.h"
#include "base/messages.h"
#include "base/random.h"
#include "base/requests.h"
#include "base/roles.h"
#include "base/screen_stack.h"
#include "base/tables.h"
#include "base/text.h"
#include "proto/logic.pb.h"
#include "proto/pavilion.pb.h"
#include "state/daily_times.h"
#include "state/npcs.h"
#include "state/peak.h"

namespace {

// Near enough to talk.
constexpr int talkingDistance = 2;

struct Waiting {
  std::shared_ptr<const Road> road;  // until he sets out
  Timer untilAbleToMove;
};
PerLogin<Waiting> waiting;
std::weak_ptr<const Road> ahead;

void arrive(const Road& road) {
  if (road.npcId) PlayerPool.getNPCInScreenByID(road.npcId)->touchevent();
  if (road.arrive) road.arrive();
}

// Whether he is on his way, or there.
bool setOut() {
  const RoleRef<HeroRecord> hero = PlayerPool.getHero();
  if (!hero->isAbleMove()) return false;
  const std::shared_ptr<const Road> road = std::exchange(waiting->road, nullptr);
  const auto [mapId, cell] = road->to;
  const int away = PlayerPool.GetLenthByTarPos(cell.x, cell.y, mapId);
  if (away <= (road->npcId ? talkingDistance : 0)) {
    hero->stopRun();
    arrive(*road);
    return true;
  }
  // He stops beside the NPC, not on him; how the way ends on another map isn't known yet.
  const bool onThisMap = mapId == Map_GetNowMapData().MapID;
  hero->runByAStar(cell.x + (road->npcId && !onThisMap ? talkingDistance : 0), cell.y, mapId);
  if (road->npcId && onThisMap) hero->stepList.removeFirst(talkingDistance);
  if (hero->stepList.empty() && mapId != Map_GetNowMapData().MapID)
    PushMsg("找不到前往目的地的路");
  else
    hero->insertCustomOrder([road] { arrive(*road); });
  return true;
}

void begin() {
  if (!setOut()) waiting->untilAbleToMove = every(0.5, [] { return !setOut(); });
}

// After a flight he walks the rest; refused, he walks all the way, unless the map is closed to him.
const On<logic::FlyResult> landed{[](const logic::FlyResult& result) {
  constexpr int refusals = 20000, tooHard = 13;  // rows of the system-message table
  if (result.errorcode() != 0) PushMsg(refusals + std::clamp(result.errorcode(), 0, 999));
  const bool isLast = !isAwaited(commandOf<logic::Fly>(Direction::toServer));
  if (isLast && result.errorcode() == tooHard) waiting->road = nullptr;
  if (isLast && waiting->road && !waiting->untilAbleToMove.running()) begin();
}};

}  // namespace

void travel(Road road) {
  setAutoFight(false);
  *waiting = {std::make_shared<const Road>(std::move(road))};
  ahead = waiting->road;
  const std::optional<Place>& flight = waiting->road->flight;
  if (!flight) return begin();
  send_msg_2_69(*flight, waiting->road->npcId);
}

void send_msg_2_69(const Place& place, int npcId) {
  logic::Fly fly;
  fly.set_mapid(place.mapId);
  fly.mutable_logicpos()->set_x(place.cell.x);
  fly.mutable_logicpos()->set_y(place.cell.y);
  fly.set_npcid(npcId);
  send(fly);
}

void travelSwiftly(Road road) {
  const bool isThere = PlayerPool.GetLenthByTarPos(road.to.cell.x, road.to.cell.y, road.to.mapId) == 0;
  if (!isThere && !(*VIP_RightTimes)[VIP_RIGHT::VR_FLYING].usedUp()) road.flight = road.to;
  travel(std::move(road));
}

void travelToMap(int mapId) {
  if (mapId == Map_GetNowMapData().MapID) return PushMsg("您目前已经身处该地图区域了");
  const TableRow map = mydb_mapinfo_tbl[mapId];
  const Place entrance{mapId, {map["传送点坐标X|dwTransmitx"], map["传送点坐标Y|dwTransmity"]}};
  travelSwiftly({.to = entrance});
}

void send_msg_queryFlyMove(int mapId) {
  pavilion::FlyToMap fly;
  fly.set_mapid(mapId);
  send(fly);
}

Place placeOfNpc(int npcId) {
  const TableRow npc = mydb_npcgen_tbl[npcId];
  return {npc["MapID"], {npc["PointX"], npc["PointY"]}};
}

void g_FindNPCandOpenPanel(int npcId) {
  if (mydb_npcgen_tbl.has(npcId))
    travel({.to = placeOfNpc(npcId), .npcId = npcId, .shoe = npcId == darkHallKeeper ? Road::notHere : Road::offered});
  else
    reportProblem("no such NPC: ", npcId);
}

Place placeOfMonster(int monsterId) {
  constexpr std::string_view columns[][2] = {
      {"PointX", "PointY"}, {"法师寻路点X", "法师寻路点Y"}, {"道士寻路点X", "道士寻路点Y"}};
  const auto& [x, y] = columns[PlayerPool.getHero()->job];
  const TableRow monster = mydb_monster_tbl[monsterId];
  return {monster["MapID"], {monster[x], monster[y]}};
}

void g_RecommendHangUp() {
  const RoleRef<HeroRecord> hero = PlayerPool.getHero();
  const TableRow row = hero->peaklevel > 0 ? mydb_peakexp_tbl[hero->peaklevel] : exp_table_index(hero->dwLevel, hero->job);
  const std::string spots = row["推荐挂机点"];
  const Pieces monsters = Split(spots, "|");
  if (monsters.empty()) return;
  travelSwiftly({.to = placeOfMonster(anyOf(monsters)),
                 .arrive = [] { setAutoFight(true); }});
}

std::shared_ptr<const Road> roadAhead() { return ahead.lock(); }
