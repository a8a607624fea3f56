/*
 * Runs a dungeon of 60 waves in which each kill sets a new time limit for the next one. Entering
 * starts a fight in the arena, whose callbacks count the kills and close the run, while a repeated
 * check ends it once the limit has passed. The message `told` is the state of the present run and
 * is sent again after changes. The kills not yet paid for and the moment of the next entry lie in
 * the character instead, so that a run that was cut off can still be settled.
 */
#include "state/streak.h"

#include <algorithm>

#include "practice/arena.h"
#include "practice/belongings.h"
#include "practice/changes.h"
#include "practice/daily_tasks.h"
#include "practice/kept.h"
#include "practice/money.h"
#include "practice/rights.h"
#include "practice/today.h"
#include "proto/dungeons.pb.h"
#include "proto/logic.pb.h"

namespace {

constexpr int instance = 6002, restAfterwards = 1800;

// The dungeon of long streaks. A run goes on for as long as each kill follows the last one in time.
class Streak {
 public:
  explicit Streak(Player& player) : player(player) {
    readyAt() = std::min(readyAt(), now() + restAfterwards);  // the device's clock may have been ahead
    eachDay(player, [this] {
      tellTimes();
      tell();
    });
    tellWhenever(player, [this] { return entriesForSale(); }, [this] { tellTimes(); });
  }

  Refusal enter() {
    if (now() < readyAt()) return Refusal::notPossible;
    told.Clear();
    told.set_inside(true);
    // Zero means that no limit runs yet, so `pass` leaves the hero alone until his first kill.
    brokenAt = 0;
    arenaOf(player).begin({.instance = instance,
                           .waves = 60,
                           .pack = 8,
                           .falls = [this](int, int) { count(); },
                           .ends = [this](bool) { end(); },
                           .left = [this] { leave(); }});
    doesTask(DailyTask::streak);
    tell();
    return Refusal::none;
  }

  // Gives the reward of the hero's longest streak without a fight.
  Refusal sweep() {
    if (longest == 0) return Refusal::notPossible;
    if (swept()) return Refusal::doneToday;
    ++swept();
    reward(player, {{soul, soulsFor(longest)}});
    tell();
    return Refusal::none;
  }

  // Ends a run during which the player has left the game.
  void settle() {
    // Kills are unpaid only between the first one and `end`. Without an instance they belong to a
    // run that was cut off, so they go back into `told` for `end` to pay and clear.
    if (player.instance || unpaid() == 0) return;
    told.set_num(unpaid());
    told.set_quittype(1);
    end();
  }

  void pass() {
    if (told.inside() && !told.ended() && brokenAt && runTime() > brokenAt) arenaOf(player).end(false);
  }

  Refusal buy() {
    if (bought() >= entriesForSale()) return Refusal::soldOut;
    // The purchase is counted only after the charge, so a refused one neither uses up an entry of
    // the day nor raises the next price.
    const Refusal refusal = charge(player, {{ingots, static_cast<int>(purchasePrice(bought() + 1, "连斩副本购买价格|nCost"))}});
    if (refusal != Refusal::none) return refusal;
    ++bought();
    ++spare();
    // A hero who is waiting uses the entry at once, and `rest` takes it off `spare` again.
    // Otherwise it stays there until a run ends.
    if (now() < readyAt()) rest();
    tellTimes();
    tell();
    return Refusal::none;
  }

  void tell() {
    told.set_cansweep(longest > 0);
    told.set_left(swept() ? 0 : 1);
    // Both moments are unsigned, so a plain difference would wrap around to a huge wait once the
    // moment has passed. With `readyAt` 70 and now 100 this gives 70 - 70 = 0.
    told.set_cooldown(readyAt() - std::min(now(), readyAt()));
    player.reply(told);
  }
  void tellTimes() { tellRight(player, VIP_RIGHT::VR_LZBUY_TIME, bought(), entriesForSale()); }

 private:
  int entriesForSale() const { return 3 + player.character.vip; }
  int& bought() { return doneToday(player.character, "streaks")[0]; }
  int& swept() { return doneToday(player.character, "streaks")[1]; }
  std::uint32_t& readyAt() { return asMoment(player.character.grown["streak"][0]); }
  int& spare() { return player.character.grown["streak"][1]; }   // bought entries that haven't been used
  int& unpaid() { return player.character.grown["streak"][2]; }  // the kills of the present run
  static std::uint32_t now() { return static_cast<std::uint32_t>(systemTime()); }

  // Begins the wait until the next entry. A bought entry replaces it.
  void rest() {
    const bool isPaid = spare() > 0;
    spare() -= isPaid;
    readyAt() = isPaid ? 0 : now() + restAfterwards;
  }

  void count() {
    if (told.ended()) return;
    // The copy in the character lets `settle` pay for these kills if the run never reaches `end`.
    unpaid() = told.num() + 1;
    told.set_num(unpaid());
    // A row holds from its first number up to, but not including, the next one. If no row fits,
    // the former limit stays in force.
    for (const TableRow row : mydb_lzinterval_tbl)
      if (told.num() >= row["连斩次数|nNum"] && told.num() < row["连斩下次改变间隔次数|nNextNum"])
        brokenAt = runTime() + row["连斩间隔|nInterval"] / 1000;
    tell();
  }

  void end() {
    if (told.ended()) return;
    // Set before anything is paid, so that a second call, by the arena or by `leave`, returns
    // above and gives no second reward.
    told.set_ended(true);
    unpaid() = 0;
    longest = std::max(longest, told.num());
    rest();
    if (told.num() > 0) reward(player, {{soul, soulsFor(told.num())}});
    tell();
  }

  // Leaving a running fight still pays for its kills. Leaving after the end only wipes the state.
  void leave() {
    if (!told.ended()) {
      told.set_quittype(1);
      told.set_inside(false);
      return end();
    }
    told.Clear();
    tell();
  }

  Player& player;
  dungeons::Streak told;
  double brokenAt = 0;
  int& longest = keptFrom(fromBefore(player.character, 60), player.character.grown["longest streak"], 0);
};

const Feature streak{[](Player& player) {
  // The handlers share ownership and so keep the object alive, which the bare `this` in its own
  // callbacks relies on.
  const auto streak = std::make_shared<Streak>(player);
  player.on<dungeons::StreakDungeon>([=](const auto& request) { return request.sweep() ? streak->sweep() : streak->enter(); });
  player.on<dungeons::QueryStreak>([=](const auto&) { streak->tell(); });
  player.on<dungeons::QueryStreakEntries>([=](const auto&) { streak->tellTimes(); });
  player.on<dungeons::BuyStreakEntry>([=](const auto&) { return streak->buy(); });
  player.every(0.25, [=] { streak->pass(); });
  player.every(1, [=] {
    streak->settle();
    return false;
  });
}};

}  // namespace
