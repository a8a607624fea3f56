// The boss forbidden area of the practice world: a boss on each floor. Once it is slain, the hero can go on to the next floor.
#include <algorithm>

#include "base/classes.h"
#include "base/globals.h"
#include "base/tables.h"
#include "base/text.h"
#include "practice/arena.h"
#include "practice/belongings.h"
#include "practice/money.h"
#include "practice/player.h"
#include "practice/reward_lists.h"
#include "practice/today.h"
#include "proto/dungeons.pb.h"
#include "state/dungeons.h"
#include "state/floor_instances.h"
#include "world/map.h"

namespace {

constexpr int hall = 1242;

class ForbiddenArea {
 public:
  explicit ForbiddenArea(Player& player) : player(player) {
    // A veteran begins as if the hero had already been there today.
    if (player.character.grown["forbidden area"].try_emplace(0, 1).second && player.character.veteran) cleared() = 2;
    eachDay(player, [this] { tell(); });
  }

  Refusal enter() {
    const int next = cleared() + 1;
    const TableRow row = mydb_bossjindi_tbl[next];
    if (!row || player.character.level < row["进入等级"]) return row ? Refusal::notPossible : Refusal::atTheTop;
    if (boss && player.at.mapId == hall) return Refusal::stillUnderWay;
    const Pieces cost = Split(row["进入消耗道具"], "|");
    const int item = cost[0], count = cost[1];
    const int held = static_cast<int>(std::min<std::int64_t>(::held(player.character, item), count));
    std::vector<Stack> price;
    if (held > 0) price.push_back({item, held});
    if (held < count) price.push_back({ingots, (count - held) * int(globalValue(Global::bossTicketPrice))});
    if (const Refusal refusal = charge(player, price); refusal != Refusal::none) return refusal;
    player.takenTo(hall, entranceOf(hall));
    player.monsterAppears(boss = row["BOSSid"], player.at.cell, 1);
    endsAt = runTime() + mydb_instanceinfo_tbl[row["挂接副本的id"]]["副本时间|TimeLong"] / 1000;
    dungeons::InFloor told;
    told.set_kind(IST_BOSSFORBID);
    told.set_floor(floor = next);
    player.reply(told);
    day = today();
    return Refusal::none;
  }

  void countKill(int monster) {
    if (player.at.mapId != hall || monster != boss) return;
    boss = 0;
    if (day == today()) ++cleared();  // a floor that was entered yesterday takes nothing from today's
    reward(player, stacksOf(mydb_bossjindi_tbl[floor][columnOfClass("战士物品奖励", player.character.job)]));
    constexpr int restOnTheLast = 120;
    if (!mydb_bossjindi_tbl.has(floor + 1)) endsAt = std::min(endsAt, runTime() + restOnTheLast);
    tell();
    tellEnd(true);
  }

  // The hero has lost if the boss is still alive when the time is up.
  void watchTime() {
    if (player.at.mapId != hall || runTime() < endsAt) return;
    endsAt = runTime() + 10;  // so that the player can read the result before the hero is taken away
    if (std::exchange(boss, 0)) tellEnd(false);
    else arenaOf(player).leave();
  }

  void leaveHall() {
    if (player.at.mapId != hall) player.reply(dungeons::InFloor());
  }

  void tell() {
    dungeons::FloorProgress progress;
    progress.set_kind(IST_BOSSFORBID);
    progress.set_nnowfloors(cleared());
    progress.set_ntotalfloors(static_cast<int>(mydb_bossjindi_tbl.size()));
    player.reply(progress);
  }

 private:
  void tellEnd(bool won) {
    dungeons::FloorEnds ends;
    ends.set_kind(IST_BOSSFORBID);
    ends.set_won(won);
    player.reply(ends);
  }

  int& cleared() { return doneToday(player.character, "forbidden area")[0]; }  // floors cleared today

  Player& player;
  double endsAt = 0;
  int floor = 0, boss = 0;
  int day = 0;  // on which the hero has entered the floor
};

const Feature forbiddenArea{[](Player& player) {
  const auto area = std::make_shared<ForbiddenArea>(player);
  player.on<dungeons::EnterFloor>(
      [area](const dungeons::EnterFloor& request) { return request.kind() == IST_BOSSFORBID ? area->enter() : climbTower(); });
  player.on<dungeons::QueryFloors>([area](const dungeons::QueryFloors& request) {
    if (request.kind() == IST_BOSSFORBID) area->tell();
  });
  player.on<dungeons::NextFloor>(
      [area, &player](const dungeons::NextFloor&) { return player.instance ? climbTower() : area->enter(); });
  player.every(1, [area] { area->watchTime(); });
  player.listen(player.entersMap, [area] { area->leaveHall(); });
  player.listen(player.slays, [area](int monster) { area->countKill(monster); });
}};

}  // namespace
