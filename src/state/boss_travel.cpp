#include "state/boss_travel.h"

#include "base/messages.h"
#include "base/screen_stack.h"
#include "base/server_clock.h"
#include "proto/logic.pb.h"
#include "state/bosses.h"
#include "state/fighting.h"
#include "state/npcs.h"
#include "state/travel.h"
#include "world/roles.h"

namespace {

constexpr int freeFlightVip = 3;  // the VIP level from which the server takes the hero nearer

Place landingPlace(const TableRow& boss) {
  if (PlayerPool.getHero()->VIPLevel >= freeFlightVip) return {boss["传送地图id"], {boss["传送X坐标"], boss["传送Y坐标"]}};
  return {boss["VIP不足传送地图"], {boss["VIP不足传送X坐标"], boss["VIP不足传送Y"]}};
}

Road roadTo(int boss) {
  const TableRow row = mydb_boss_tbl[boss];
  return {.to = {row["所在地图|boss_map_id"], {row["PointX"], row["PointY"]}}, .arrive = fightHere, .shoe = Road::keptForVips};
}

void askToBeTaken(int target, int kind) {
  logic::GoToBoss request;
  request.set_target(target);
  if (kind) request.set_kind(kind);
  send(request);
}

// The server isn't asked if the hero already stands where it would set him down.
void goThere(int boss, int target, int kind, Road road) {
  const auto [mapId, cell] = landingPlace(mydb_boss_tbl[boss]);
  if (PlayerPool.GetLenthByTarPos(cell.x, cell.y, mapId) != 0) road.transfer = [target, kind] { askToBeTaken(target, kind); };
  travel(std::move(road));
}

}  // namespace

void goToBoss(int boss) {
  const int monster = mydb_boss_tbl[boss]["怪物ID|dwMonsterID"];
  if (hasShamRoom(boss)) return SendMsg_2_46(monster);
  if (const BossState* state = bossState(boss); state && state->nCD() > 0) {
    PushMsg("暂时无法传送，已为您执行寻路前往");
    return travel(roadTo(boss));
  }
  goThere(boss, monster, bossKind(boss), roadTo(boss));
}

void goToDarkHall(int floor, int firstBoss) {
  if (hasShamRoom(firstBoss)) return SendMsg_2_46(mydb_boss_tbl[firstBoss]["怪物ID|dwMonsterID"]);
  // An operator's guard of the fourth floor may stand on the third, to which the keeper admits.
  const bool isBesideKeeper = placeOfNpc(darkHallGuard).mapId == placeOfNpc(darkHallKeeper).mapId;
  const int gate = floor == 4 && isBesideKeeper ? darkHallGuard : darkHallKeeper;
  Road road = floor == 3 || floor == 4 ? roadToNpc(gate) : roadTo(firstBoss);
  if (!road.npcId) road.arrive = [] { setAutoFight(true); };  // the floor has several bosses, which he fights one after the other
  goThere(firstBoss, floor, darkHallBoss, std::move(road));
}

void SendMsg_2_46(int target, int kind) {
  halt();  // this replaces the present order
  askToBeTaken(target, kind);
}

bool isSwept(int personalBoss) {
  constexpr int firstDay = 7, never = -1;
  const Cell level = mydb_boss_tbl[personalBoss]["扫荡需要等级"];
  return g_getOpenServerDays() >= firstDay && level != never && PlayerPool.getHero()->dwLevel >= level;
}

void send_msg_2_41(int monster, int mode) {
  logic::ChallengeBoss request;
  request.set_monster(monster);
  request.set_mode(mode);
  send(request);
}
