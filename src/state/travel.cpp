#include "state/travel.h"

#include <algorithm>

#include "base/fighting.h"
#include "base/map.h"
#include "base/messages.h"
#include "base/random.h"
#include "base/request_end.h"
#include "base/requests.h"
#include "base/roles.h"
#include "base/screen_stack.h"
#include "base/tables.h"
#include "base/text.h"
#include "base/world.h"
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
  bool asked = false;                // the server to take him nearer
  bool taken = false;                // to another place since then
  bool isClosed = false;             // the map to him, as he has just heard
  AutoFight fight;                   // that he has left for it
  Timer attempts;
};
PerLogin<Waiting> waiting;
std::weak_ptr<const Road> ahead;

constexpr double pace = 0.1;
template <class Request>
bool asks() { return isAwaited(commandOf<Request>(Direction::toServer)); }
bool isSentElsewhere() { return !PlayerPool.getHero()->stepList.empty(); }

bool isThere(const Road& road) {
  const auto [mapId, cell] = road.to;
  return PlayerPool.GetLenthByTarPos(cell.x, cell.y, mapId) <= (road.npcId ? talkingDistance : 0);
}

// Whether he has found him.
bool talkTo(int npcId) {
  const RoleRef<Role> npc = PlayerPool.getNPCInScreenByID(npcId);
  if (npc) npc->touchevent();
  return static_cast<bool>(npc);
}

void arrive(const std::shared_ptr<const Road>& road) {
  // Whoever has just been taken there may hear of the NPC a moment later.
  if (road->npcId && !talkTo(road->npcId))
    waiting->attempts = every(pace, [road, until = runTime() + 10] {
      return !isSentElsewhere() && !talkTo(road->npcId) && runTime() < until;
    });
  if (road->arrive) road->arrive();
}

// Who can't go fights on, if he did.
void stay() {
  const AutoFight fight = waiting->fight;
  forgetRoad();
  if (fight.on) setAutoFight(true, fight.quarry);
}

void setOut() {
  const RoleRef<HeroRecord> hero = PlayerPool.getHero();
  const std::shared_ptr<const Road> road = std::exchange(waiting->road, nullptr);
  const auto [mapId, cell] = road->to;
  if (isThere(*road)) return arrive(road);
  // He stops beside the NPC, not on him; how the way ends on another map isn't known yet.
  const bool onThisMap = mapId == Map_GetNowMapData().MapID;
  hero->runByAStar(cell.x + (road->npcId && !onThisMap ? talkingDistance : 0), cell.y, mapId);
  if (road->npcId && onThisMap) hero->stepList.removeFirst(talkingDistance);
  if (!hero->stepList.empty() || onThisMap) return hero->insertCustomOrder([road] { arrive(road); });
  PushMsg("找不到前往目的地的路");
  stay();
}

// Whether he waits for the server to take him nearer, or until he can move. A dead hero would lose his flight: he lives
// again somewhere else.
bool waits() {
  if (isSentElsewhere()) forgetRoad();
  if (!waiting->road) return false;
  if (!PlayerPool.getHero()->isAbleMove()) return true;
  if (!std::exchange(waiting->asked, true)) {
    waiting->taken = false;
    const Road& road = *waiting->road;
    if (road.flight) {
      send_msg_2_69(*road.flight, road.npcId).whenEnded([asked = waiting->road](bool) {
        if (waiting->road != asked) return;  // it was for the last one
        waiting->isClosed ? stay() : void(waits());
      });
    } else if (road.transfer) road.transfer();
  }
  if (asks<logic::Fly>() || asks<logic::GoToBoss>()) return true;
  const bool isRefused = !waiting->road->flight && waiting->road->transfer && !waiting->taken;
  isRefused ? stay() : setOut();
  return false;
}

// After a flight he walks the rest; refused, he walks all the way, unless the map is closed to him.
const On<logic::FlyResult> landed{[](const logic::FlyResult& result) {
  constexpr int refusals = 20000, tooHard = 13;  // rows of the system-message table
  if (result.errorcode() != 0) PushMsg(refusals + std::clamp(result.errorcode(), 0, 999));
  waiting->isClosed = result.errorcode() == tooHard;
}};
const Listening taken = mapEntered.listen([] { waiting->taken = true; });
const Listening decided = autoFightChanged.listen([] { waiting->fight = {}; });  // by the player, while he waits

void begin(Road road) {
  // Who hasn't set out on the last road yet still has his fight to go back to.
  const AutoFight fight = waiting->road && !autoFight->on ? waiting->fight : *autoFight;
  setAutoFight(false);
  *waiting = {.road = std::make_shared<const Road>(std::move(road)), .fight = fight};
  PlayerPool.getHero()->stopRun();
  ahead = waiting->road;
  if (waits()) waiting->attempts = every(pace, waits);
}

}  // namespace

void travel(Road road) {
  ++*roadsTaken;
  begin(std::move(road));
}
void flyAhead() {
  Road road = *roadAhead();
  road.flight = road.to;
  begin(std::move(road));
}
void forgetRoad() { *waiting = {}; }
void forgetTransfer() {
  if (waiting->road && waiting->road->transfer) forgetRoad();
}

Sent send_msg_2_69(const Place& place, int npcId) {
  logic::Fly fly;
  fly.set_mapid(place.mapId);
  fly.mutable_logicpos()->set_x(place.cell.x);
  fly.mutable_logicpos()->set_y(place.cell.y);
  fly.set_npcid(npcId);
  return send(fly);
}

void travelSwiftly(Road road) {
  if (!isThere(road) && !(*VIP_RightTimes)[VIP_RIGHT::VR_FLYING].usedUp()) road.flight = road.to;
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

Road roadToNpc(int npcId) {
  return {.to = placeOfNpc(npcId), .npcId = npcId, .shoe = npcId == darkHallKeeper ? Road::notHere : Road::offered};
}
void g_FindNPCandOpenPanel(int npcId) {
  if (mydb_npcgen_tbl.has(npcId))
    travel(roadToNpc(npcId));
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
  constexpr int anyClass = 0;  // whose row holds for those that name no place of their own
  const auto spotsOf = [&](int job) {
    return (hero->peaklevel > 0 ? mydb_peakexp_tbl[hero->peaklevel] : exp_table_index(hero->dwLevel, job))["推荐挂机点"];
  };
  const Cell own = spotsOf(hero->job);
  const std::string spots = own ? own : spotsOf(anyClass);
  const Pieces monsters = Split(spots, "|");
  if (monsters.empty()) return;
  const Place ground = placeOfMonster(anyOf(monsters));
  if (!ground.mapId) return reportProblem("the table names a monster without a place to fight at: ", spots);
  travelSwiftly({.to = ground, .arrive = [] { setAutoFight(true); }});
}

std::shared_ptr<const Road> roadAhead() { return ahead.lock(); }
