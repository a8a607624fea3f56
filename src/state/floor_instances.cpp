/*
 * Turns the server's messages about floor-by-floor instances into client state and sends the
 * hero's requests for them. Handlers that change FBClassData or presentFloor do so before they
 * raise their events, so listeners read the new values. canGoOn and floorsOf combine this progress
 * with the floor tables. The send functions change no state themselves.
 */
#include "state/floor_instances.h"

#include <algorithm>

#include "base/classes.h"
#include "base/messages.h"
#include "base/text.h"
#include "proto/dungeons.pb.h"
#include "proto/fight.pb.h"
#include "state/amounts.h"
#include "state/resources.h"
#include "world/roles.h"

namespace {

const On<dungeons::FloorProgress> told{[](const dungeons::FloorProgress& told) {
  // A kind that was not known before starts with zeros here; fields that the message leaves out
  // keep their values.
  FloorProgress& known = (*FBClassData)[told.kind()];
  if (told.has_nnowfloors()) known.nNowFloors = countOf(told.nnowfloors());
  if (told.has_ntotalfloors()) known.nTotalFloors = countOf(told.ntotalfloors());
  if (told.has_ntopfloor()) known.nTopFloor = countOf(told.ntopfloor());
  floorsChanged();
}};

// Each message means another floor, even on the same map.
const On<dungeons::InFloor> floorTold{[](const dungeons::InFloor& told) {
  *presentFloor = {};
  // Listeners see an empty floor first, so even a new floor with the same values reaches them as a
  // change. Kind 0 stops here and leaves it empty.
  presentFloorChanged();
  if (!told.kind()) return;
  *presentFloor = {told.kind(), std::max(told.floor(), 0), told.seconds(), runTime()};
  presentFloorChanged();
}};
const On<dungeons::FloorEnds> endTold{
    [](const dungeons::FloorEnds& told) { floorEnds(told.kind(), told.won(), told.usetime()); }};

const On<fight::TowerSwept> sweptTold{[](const fight::TowerSwept& told) {
  FloorProgress& tower = (*FBClassData)[IST_SKY];
  // With 3 floors cleared and a record of 10, a successful sweep makes it 10; a higher count is
  // kept.
  if (told.retcode() == 0) tower.nNowFloors = std::max(tower.nNowFloors, tower.nTopFloor);
  towerSwept(told.retcode());
  floorsChanged();
}};

template <class Request>
Sent ask(int kind) {
  Request request;
  request.set_kind(kind);
  return send(request);
}

const Table& tableOf(int kind) { return kind == IST_SKY ? mydb_zhenyaota_tbl : mydb_bossjindi_tbl; }

}  // namespace

int floorsOf(int kind) {
  const int told = (*FBClassData)[kind].nTotalFloors;
  return told ? told : static_cast<int>(tableOf(kind).size());
}

bool canGoOn(int kind) {
  const int cleared = (*FBClassData)[kind].nNowFloors;
  // With 4 floors cleared, this is row 5. The server may tell more floors than the table has, so
  // the row is tested before its level is read.
  const TableRow next = tableOf(kind)[cleared + 1];
  return cleared < floorsOf(kind) && next && PlayerPool.getHero()->dwLevel >= next["进入等级"];
}

std::vector<FloorReward> floorRewards(int floor, int job) {
  const TableRow row = mydb_zhenyaota_tbl[floor];
  const Cell items = row[columnOfClass("战士物品奖励", job)];
  if (!items)
    return {{GRT_GOLD, row["金币奖励"].integer()}, {GRT_SOUL, row["魂魄奖励"].integer()}, {GRT_EXP, row["经验奖励"].integer()}};
  std::vector<FloorReward> rewards;
  // "5:20|8:1" gives 20 of item 5 and 1 of item 8.
  for (const Cell entry : Split(items, "|")) {
    const Pieces parts = Split(entry, ":");
    rewards.push_back({parts[0], parts[1].integer()});
  }
  return rewards;
}

void send_msg_20_1(int kind) { ask<dungeons::QueryFloors>(kind); }
void send_msg_20_3(int kind) { ask<dungeons::EnterFloor>(kind); }
void send_msg_20_31() { send(dungeons::NextFloor()); }
void send_msg_20_29(int kind) { ask<dungeons::ResetFloors>(kind); }
Sent SendMsg_7_42(int kind) { return ask<fight::SweepTower>(kind); }
