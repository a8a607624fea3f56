#include "state/travel.h"

#include <algorithm>

#include "base/messages.h"
#include "base/random.h"
#include "base/request_end.h"
#include "base/requests.h"
#include "base/screen_stack.h"
#include "base/tables.h"
#include "base/text.h"
#include "engine/change.h"
#include "engine/log.h"
#include "proto/logic.pb.h"
#include "proto/pavilion.pb.h"
#include "state/daily_times.h"
#include "state/npcs.h"
#include "state/order.h"
#include "state/peak.h"
#include "world/map.h"
#include "world/roles.h"

namespace {

// Steps from an NPC.
constexpr int talkingDistance = 2;
constexpr double patience = 10;  // seconds

template <class Request>
bool asks() {
  return isAwaited(commandOf<Request>(Direction::toServer));
}

bool isThere(const Road& road) {
  const auto [mapId, cell] = road.to;
  return PlayerPool.GetLenthByTarPos(cell.x, cell.y, mapId) <= (road.npcId ? talkingDistance : 0);
}

void arrive() {
  const Order done = *order;
  const RoleRef<Role> npc = done.road->npcId ? PlayerPool.getNPCInScreenByID(done.road->npcId) : RoleRef<Role>();
  if (done.road->npcId && !npc && runTime() < done.until) return;  // after a flight, the NPC may appear a moment later
  halt();
  const bool hasWalked = done.hasAsked && !done.isTaken;
  const bool wantsOthers = !hasWalked && !npc;  // after a flight the hero goes on hunting, unless he talks to an NPC
  if (done.before.on && (wantsOthers || isOnBattleground())) setAutoFight(true);
  if (npc) npc->touchevent();
  if (done.road->arrive) done.road->arrive();
}

// Cancels the order. The hero goes on fighting if he did before.
void stay() {
  const Habit before = order->before;
  halt();
  if (before.on) follow(before);
}

// The server has just refused the map: the hero's level is too low, its event isn't on, or no gate leads there from his dungeon.
bool isClosed = false;
constexpr int refusals = 20000, tooHard = 13, inDungeon = 14, notOpen = 15;  // rows of the system-message table
const On<logic::FlyResult> landed{[](const logic::FlyResult& result) {
  const int code = result.errorcode();
  if (code != 0) PushMsg(refusals + std::clamp(code, 0, 999));
  const int goal = order->road ? order->road->to.mapId : 0;
  const bool isCutOff = goal != Map_GetNowMapData().MapID && !gateTowards(goal);
  isClosed = code == tooHard || code == notOpen || (code == inDungeon && isCutOff);
}};

// Asks the server to take the hero nearer. After a flight he walks the rest. If refused, he walks all the way, unless the map is
// closed to him.
void ask() {
  const std::shared_ptr<const Road> road = order->road;
  isClosed = false;
  order->isFetched = true;
  const Sent sent = road->flight ? send_msg_2_69(*road->flight, road->npcId) : sentBy(road->transfer);
  sent.whenEnded([road](RequestEnd end) {
    if (order->road != road) return;  // the answer belongs to an earlier order
    order->isFetched = end.isSilent() && road->transfer && !order->isTaken;
    if (order->isFetched) return;  // the server may still take him there, however late
    const bool isLeft = !road->flight && !order->isTaken;
    if (isClosed || isLeft) stay();
    else followRoad();
  });
}

void setOut(Road road) {
  const Habit before = order->road && !autoFight->on ? order->before : *autoFight;
  halt();
  if (!chosenFriend()) CancelNowSelected();  // the hero gives up his foe
  *order = {.road = std::make_shared<const Road>(std::move(road)),
            .until = runTime() + patience,
            .before = before,
            .isForNextLife = !PlayerPool.getHero()->alive()};
  followRoad();
}

}  // namespace

bool isFetched() { return order->isFetched || asks<logic::Fly>() || asks<logic::GoToBoss>(); }

void followRoad() {
  const RoleRef<HeroRecord> hero = PlayerPool.getHero();
  const std::shared_ptr<const Road> road = order->road;
  if (!hero->isAbleMove()) return;  // a dead hero would waste the flight, since he revives somewhere else
  order->isForNextLife = false;
  if (isThere(*road) || order->isAtEnd) return hero->state == "run" ? hero->stopRun() : arrive();  // only after his last step
  order->until = runTime() + patience;
  if (!hero->stepList.empty()) return;
  if (!std::exchange(order->hasAsked, true) && (road->flight || road->transfer)) return ask();
  if (isFetched()) return;
  setAutoFight(false);
  if (!changeTo(order->from, hero->logicPos)) return stay();  // he is stuck
  const auto [mapId, cell] = road->to;
  if (walk(mapId, cell, road->npcId ? talkingDistance : 0)) return;
  if (mapId == Map_GetNowMapData().MapID) return arrive();  // there is no nearer cell
  PushMsg("找不到前往目的地的路");
  stay();
}

void travel(Road road) {
  *errand = road.quest;
  setOut(std::move(road));
}
void flyAhead() {
  Road road = *roadAhead();
  road.flight = road.to;
  setOut(std::move(road));
}
void forgetTransfer() {
  if (order->road && order->road->transfer && !order->isTaken) stay();
}

Sent send_msg_2_69(const Place& place, int npcId) {
  const MapCell cell = place.cell == MapCell{} ? MapCell{0, 0} : place.cell;  // 0, 0: an event
  logic::Fly fly;
  fly.set_mapid(place.mapId);
  fly.mutable_logicpos()->set_x(cell.x);
  fly.mutable_logicpos()->set_y(cell.y);
  fly.set_npcid(npcId);
  return send(fly);
}

bool hasFlightFor(const Road& road) {
  const RightTimes& flights = (*VIP_RightTimes)[VIP_RIGHT::VR_FLYING];
  const bool goesByHimself = road.quest && !*isSentByPlayer;
  const int keptForThePlayer = goesByHimself ? (flights.nMaxTimes + 2) / 3 : 0;
  return flights.nMaxTimes < 0 || flights.nMaxTimes - flights.nInsTimes > keptForThePlayer;
}
void travelSwiftly(Road road) {
  const bool isElsewhere = road.to.mapId != Map_GetNowMapData().MapID;
  const bool walks = isThere(road) || (road.quest && gateTowards(road.to.mapId));  // a quest offers the flight on the way
  if (!walks && hasFlightFor(road)) road.flight = road.to;
  // On foot, the hero would walk to the map's gate in vain.
  else if (isElsewhere && isTooHard(mydb_mapinfo_tbl[road.to.mapId])) return PushMsg(refusals + tooHard);
  travel(std::move(road));
}
bool isTooHard(const TableRow& map) {
  const RoleRef<HeroRecord> hero = PlayerPool.getHero();
  const Cell peak = map["巅峰等级限制"];
  return peak ? hero->peaklevel < peak : hero->dwLevel < map["等级限制|nLevLimit"];
}

void travelToMap(int mapId) {
  if (mapId == Map_GetNowMapData().MapID) return PushMsg("您目前已经身处该地图区域了");
  travelSwiftly({.to = {mapId, entranceOf(mapId)}});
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
  const bool isInDarkHall = npcId == darkHallKeeper || npcId == darkHallGuard;
  return {.to = placeOfNpc(npcId), .npcId = npcId, .shoe = isInDarkHall ? Road::notHere : Road::offered};
}
void g_FindNPCandOpenPanel(int npcId, int quest) {
  if (!mydb_npcgen_tbl.has(npcId)) return reportProblem("no such NPC: ", npcId);
  Road road = roadToNpc(npcId);
  road.quest = quest;
  travel(std::move(road));
}

Place placeOfMonster(int monsterId) {
  constexpr std::string_view columns[][2] = {
      {"PointX", "PointY"}, {"法师寻路点X", "法师寻路点Y"}, {"道士寻路点X", "道士寻路点Y"}};
  const auto& [x, y] = columns[PlayerPool.getHero()->job];
  const TableRow monster = mydb_monster_tbl[monsterId];
  return {monster["MapID"], {monster[x], monster[y]}};
}

std::string groundsForHisLevel() {
  const RoleRef<HeroRecord> hero = PlayerPool.getHero();
  constexpr int anyClass = 0;  // its row counts for classes without places of their own
  const Cell ofPeak = hero->peaklevel > 0 ? mydb_peakexp_tbl[hero->peaklevel]["推荐挂机点"] : Cell();
  const Cell own = exp_table_index(hero->dwLevel, hero->job)["推荐挂机点"];
  return ofPeak ? ofPeak : own ? own : exp_table_index(hero->dwLevel, anyClass)["推荐挂机点"];
}
void g_RecommendHangUp(int quest) {
  const std::string spots = groundsForHisLevel();
  const Pieces monsters = Split(spots, "|");
  if (monsters.empty()) return;
  const Place ground = placeOfMonster(anyOf(monsters));
  if (!ground.mapId) return reportProblem("the table names a monster without a place to fight at: ", spots);
  travelSwiftly({.to = ground, .arrive = [] { setAutoFight(true); }, .quest = quest});
}

std::shared_ptr<const Road> roadAhead() { return isLed() ? nullptr : order->road; }
