// The endless abyss of the practice world: a boss on each floor, and stronger ones below.
#include "state/abyss.h"

#include <algorithm>
#include <optional>

#include "base/globals.h"
#include "base/server_clock.h"
#include "practice/abyss.h"
#include "practice/arena.h"
#include "practice/changes.h"
#include "practice/mail.h"
#include "practice/reward_lists.h"
#include "practice/today.h"
#include "proto/abyss.pb.h"
#include "world/world.h"

namespace {

constexpr int instance = 6200, bossAbove = 31120;  // row of the monster table; the boss of the first floor is the next row
constexpr int day = 24 * 60 * 60;                  // in seconds

class Abyss {
 public:
  explicit Abyss(Player& player) : player(player) {
    constexpr int daysBefore = 5;
    if (began == 0) began = fromBefore(player.character, now() - daysBefore * day);
    eachDay(player, [this] { renew(); });
    tellWhenever(player, [this] { return isOver(); }, [this] { renew(); });
  }

  // The time limits run from the first day on which the hero can enter. When the one of the next floor is over, the client has no
  // way to the abyss any more, so they begin anew.
  void renew() {
    const bool isTooYoung = player.character.level < globalValue(Global::endlessAbyssLevel);
    if (isTooYoung || isOver() || began > now()) began = now();  // `began` is ahead if the device's clock was
    tell();
  }

  void tell() {
    abyss_floors::Progress progress;
    progress.set_cleared(player.character.abyssFloors);
    progress.set_prizefloor(player.character.abyssFloors);
    progress.set_referencetime(began);
    player.reply(progress);
  }

  Refusal challenge(int floor) {
    if (floor != player.character.abyssFloors + 1 || !mydb_wujinshengyuan_tbl.has(floor)) return Refusal::notPossible;
    const int known = mydb_monster_tbl.has(bossAbove + floor) ? bossAbove + floor : 0;
    damage = 0;
    firstBlow.reset();
    arenaOf(player).begin({.instance = instance,
                           .waves = 1,
                           .pack = 1,
                           .level = mydb_monster_tbl[known]["Level"],
                           .strength = 0.25 + 0.1 * floor,
                           .withBoss = true,
                           .boss = known,
                           .wins = [this, floor] { win(floor); },
                           .left =
                               [this] {
                                 present = 0;
                                 player.reply(abyss_floors::Fight());
                               }});
    present = floor;
    tellFight();
    return Refusal::none;
  }

  // The damage per second counts from the hero's first blow.
  void tellFight() const {
    if (!present) return;
    abyss_floors::Fight fight;
    fight.set_floor(present);
    if (firstBlow)
      fight.set_damage(static_cast<std::int64_t>(static_cast<double>(damage) / std::max(1., runTime() - *firstBlow)));
    fight.set_timeleft(arenaOf(player).secondsLeft());
    player.reply(fight);
  }
  void countWound(int blow) {
    if (!firstBlow) firstBlow = runTime();
    damage += blow;
  }

  Refusal claim(int floor) {
    if (!floor || floor != won) return Refusal::alreadyHad;
    won = 0;
    const Refusal refusal = trade(player, [&](PracticeCharacter& character) {
      for (const Stack& stack : abyssReward(floor, wonInTime, character.job)) give(character, stack);
      return Refusal::none;
    });
    if (refusal != Refusal::none) sendAbyssReward(player, floor, wonInTime);  // the bag is full
    tell();
    return Refusal::none;
  }
  // Gives a reward that the player hadn't claimed before leaving the world.
  void pay() {
    if (won) claim(won);
  }

 private:
  static std::uint32_t now() { return static_cast<std::uint32_t>(server.time()); }
  bool isOver() const {
    const int next = player.character.abyssFloors + 1;
    return mydb_wujinshengyuan_tbl.has(next) && !inTime(next);
  }
  bool inTime(int floor) const { return server.time() - began < day * int(mydb_wujinshengyuan_tbl[floor]["时间限制"]); }

  void win(int floor) {
    tellFight();
    present = 0;
    player.character.abyssFloors = won = floor;
    wonInTime = inTime(floor);
    tell();
    abyss_floors::Won news;
    news.set_floor(floor);
    news.set_intime(wonInTime);
    player.reply(news);
  }

  Player& player;
  int present = 0;  // the floor on which the hero fights; 0: none
  std::int64_t damage = 0;
  std::optional<double> firstBlow;
  std::map<int, int>& kept = player.character.grown["abyss"];
  int &won = kept[0],  // the floor whose reward can be claimed; 0: none
      &wonInTime = kept[2];
  std::uint32_t& began = asMoment(kept[1]);
};

const Feature abyss{[](Player& player) {
  const auto floors = std::make_shared<Abyss>(player);
  player.on<abyss_floors::ProgressRequest>([=](const auto&) { floors->tell(); });
  player.on<abyss_floors::Challenge>([=](const auto& request) { return floors->challenge(request.floor()); });
  player.on<abyss_floors::Claim>([=](const auto& request) { return floors->claim(request.floor()); });
  player.listen(player.wounds, [=](int, const Blow& blow) { floors->countWound(blow.damage); });
  player.every(1, [=] { floors->tellFight(); });
  player.every(1, [=] {
    floors->pay();
    return false;
  });
}};

}  // namespace

std::vector<Stack> abyssReward(int floor, bool inTime, int job) {
  constexpr const char* classes[] = {"_战", "_法", "_道"};
  return stacksOf(mydb_wujinshengyuan_tbl[floor][std::string(inTime ? "超级奖励" : "普通奖励") + classes[job]]);
}
