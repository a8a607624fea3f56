// The tower of the practice world: a pack of monsters on each floor, and a boss on every fifth.
#include <algorithm>

#include "base/globals.h"
#include "base/tables.h"
#include "practice/arena.h"
#include "practice/belongings.h"
#include "practice/changes.h"
#include "practice/daily_tasks.h"
#include "practice/money.h"
#include "practice/rights.h"
#include "practice/today.h"
#include "proto/dungeons.pb.h"
#include "proto/fight.pb.h"
#include "proto/logic.pb.h"
#include "state/floor_instances.h"

namespace {

// A sweep is refused until the hero's highest floor, towerTop, has reached this one.
constexpr int firstToSweep = 20;

// Keeps two numbers: towerFloors counts the floors won since the last reset, towerTop is the
// highest ever won. climb() starts a fight in the arena, whose outcome comes back through end().
// reset() lowers only towerFloors, which is what gives sweep() floors to pay for again.
class Tower {
 public:
  explicit Tower(Player& player) : player(player), character(player.character) {
    eachDay(player, [this] { tell(); });
    tellWhenever(player, [this] { return resetsPerDay(); }, [this] { tell(); });
  }

  Refusal climb() {
    const int floor = character.towerFloors + 1;
    const TableRow row = mydb_zhenyaota_tbl[floor];
    // Past the last floor the table has no row, which means the top. With a row, the refusal is
    // due to the hero's level.
    if (!row || character.level < row["进入等级"]) return row ? Refusal::notPossible : Refusal::atTheTop;
    // Strength grows evenly with the floor: floor 10 gives 0.6, floor 30 gives 1.0. The callbacks
    // hold this Tower by a plain pointer, so it must still exist when the fight ends.
    arenaOf(player).begin({.instance = row["挂接副本id"],
                           .waves = 1,
                           .level = row["进入等级"],
                           .strength = 0.4 + 0.02 * floor,
                           .withBoss = row["是否BOSS层"] == 1,
                           .ends = [this](bool won) { end(won); },
                           .left = [this] { player.reply(dungeons::InFloor()); }});
    dungeons::InFloor present;
    present.set_kind(IST_SKY);
    present.set_seconds(arenaOf(player).secondsLeft());
    present.set_floor(floor);
    player.reply(present);
    // The daily task counts the attempt, whether or not the fight is won.
    doesTask(DailyTask::tower);
    return Refusal::none;
  }

  // During a fight, neither a reset nor a sweep can change the number of its floor.
  Refusal reset() {
    if (player.instance) return Refusal::stillUnderWay;
    // Each reset of the day raises the price by one step, so the third costs the base price plus
    // two rises.
    const int price = int(globalValue(Global::towerResetPrice)) + resets() * int(globalValue(Global::towerResetPriceRise));
    // A month card makes the reset free, but it still counts towards the day's limit.
    const bool free = player.hero.monthcardleftdays() > 0;
    if (resets() >= resetsPerDay()) return Refusal::doneToday;
    if (const Refusal refusal = charge(player, {{ingots, free ? 0 : price}}); refusal != Refusal::none) return refusal;
    ++resets();
    character.towerFloors = 0;
    tell();
    return Refusal::none;
  }

  // Pays for each floor between the present one and the highest: with towerFloors 12 and towerTop
  // 25, floors 13 to 25. The retcode carries the failures, so the return value is none even if
  // nothing was swept.
  Refusal sweep() {
    if (player.instance) return Refusal::stillUnderWay;
    fight::TowerSwept swept;
    if (refuse(player, character.towerTop < firstToSweep ? Refusal::tooFewFloors : Refusal::none)) swept.set_retcode(2);
    else if (character.towerFloors >= character.towerTop) swept.set_retcode(3);
    else
      while (character.towerFloors < character.towerTop) payFor(++character.towerFloors);
    player.reply(swept);
    return Refusal::none;
  }

 private:
  int& resets() { return doneToday(character, "tower")[0]; }
  // Counts the thresholds that the VIP level has reached: level 7 gives 2 resets, level 11 gives
  // 3. A month card guarantees one but adds none to those of the VIP level.
  int resetsPerDay() const {            // as the tower's page promises
    constexpr int from[] = {1, 6, 11};  // VIP levels
    const auto times = static_cast<int>(std::ranges::count_if(from, [this](int vip) { return character.vip >= vip; }));
    return std::max(times, player.hero.monthcardleftdays() > 0 ? 1 : 0);
  }
  void tell() {
    dungeons::FloorProgress progress;
    progress.set_kind(IST_SKY);
    progress.set_nnowfloors(character.towerFloors);
    progress.set_ntotalfloors(static_cast<int>(mydb_zhenyaota_tbl.size()));
    progress.set_ntopfloor(character.towerTop);
    player.reply(progress);
    tellRight(player, VIP_RIGHT::VR_TTTCOPY6_TIME, resets(), resetsPerDay());
  }

  // A lost fight leaves towerFloors alone, so the next climb is to the same floor. The maximum
  // keeps towerTop from falling when floors are won again after a reset.
  void end(bool won) {
    if (won) {
      payFor(++character.towerFloors);
      character.towerTop = std::max(character.towerTop, character.towerFloors);
      tell();
    }
    dungeons::FloorEnds ends;
    ends.set_kind(IST_SKY);
    ends.set_won(won);
    player.reply(ends);
  }

  void payFor(int floor) {
    std::vector<Stack> things;
    for (const auto& [item, count] : floorRewards(floor, character.job)) things.push_back({item, count});
    reward(player, things);
  }

  Player& player;
  PracticeCharacter& character;
};

// The handlers below own the tower. This weak pointer lets climbTower() reach it without
// prolonging its life, and yields null once they are gone.
std::weak_ptr<Tower> present;

const Feature tower{[](Player& player) {
  const auto tower = std::make_shared<Tower>(player);
  present = tower;
  player.on<dungeons::ResetFloors>([=](const auto&) { return tower->reset(); });
  player.on<fight::SweepTower>([=](const auto&) { return tower->sweep(); });
}};

}  // namespace

Refusal climbTower() {
  const auto tower = present.lock();
  return tower ? tower->climb() : Refusal::notPossible;
}
