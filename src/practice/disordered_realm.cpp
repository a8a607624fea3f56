// The floors of the disordered realm in the practice world, and the ranking of this season.
#include "practice/disordered_realm.h"

#include "state/disordered_realm.h"

#include "base/classes.h"
#include "practice/arena.h"
#include "practice/belongings.h"
#include "practice/reward_lists.h"
#include "practice/statistics.h"
#include "practice/web.h"
#include "proto/dungeons.pb.h"
#include "proto/events.pb.h"
#include "state/floor_instances.h"

namespace {

constexpr int waves = 3;
// These are the keys of the saved map, so their order must not change, or saved progress would be
// read under the wrong meaning.
enum Progress { cleared, prizeTaken, seconds, tries };  // `cleared` floors, and the `seconds` that they took

std::map<int, int>& progressOf(PracticeCharacter& character) {
  std::map<int, int>& progress = character.grown["disordered realm"];
  // Starting values are used only while nothing is saved. Reading a key with [] creates it, so
  // code that went to the map directly could keep them from being set.
  if (progress.empty()) progress = fromBefore(character, std::map<int, int>{{cleared, 6}, {seconds, 812}});
  return progress;
}

class Realm {
 public:
  explicit Realm(Player& player) : player(player), progress(progressOf(player.character)) { tell(); }

  Refusal enter(bool repeat) {
    // With 6 floors cleared, the hero goes to floor 7, or to 6 again when repeating. Floor 0 comes
    // up only when repeating before any floor is cleared, which is why it gets a different refusal
    // than a floor beyond the table.
    const int floor = progress[cleared] + (repeat ? 0 : 1);
    const TableRow row = mydb_wuxumijing_tbl[floor];
    if (!row) return floor ? Refusal::atTheTop : Refusal::notPossible;
    if (player.instance && !over) return Refusal::stillUnderWay;
    // leave() clears state and over, so it has to come before the new run is written into them.
    if (over) leave();  // the hero is still on the previous floor
    begun = runTime();
    // Counted on entry, so even a lost fight entitles the player to the prize in claim().
    ++progress[tries];
    state.set_isrepeat(repeat);
    state.set_inside(true);
    state.set_waves(waves);
    state.set_deaths(0);
    arenaOf(player).begin({.instance = row["挂接副本id"],
                           .waves = waves,
                           .strength = 0.3 + 0.03 * floor,
                           .withBoss = true,
                           .lives = row["生命"],
                           .waveComes =
                               [this](int wave, int) {
                                 state.set_wave(wave);
                                 tell();
                               },
                           .revives =
                               [this] {
                                 state.set_deaths(state.deaths() + 1);
                                 tell();
                               },
                           .ends = [this, floor](bool won) { end(floor, won); },
                           .left = [this] { leave(); }});
    tell();
    return Refusal::none;
  }

  // Every player who has taken part can claim this prize once.
  Refusal claim() {
    if (!progress[cleared] && !progress[tries]) return Refusal::notPossible;
    if (std::exchange(progress[prizeTaken], 1)) return Refusal::alreadyHad;
    reward(player, stacksOf(mydb_wuxumijing_tbl[1]["参与奖励"]));
    return Refusal::none;
  }

 private:
  void tell() {
    state.set_fbfloor(progress[cleared]);
    // The arena's time matters only during a run. The constructor also calls tell(), before any
    // run has begun.
    if (state.inside()) state.set_seconds(arenaOf(player).secondsLeft());
    player.reply(state);
  }
  void leave() {
    over = false;
    state.Clear();
    state.set_inside(false);
    state.set_isrepeat(false);
    state.set_wave(0);
    tell();
  }
  void end(int floor, bool won) {
    if (player.hero.nnowhp() == 0) state.set_deaths(state.deaths() + 1);  // others are counted when the hero revives
    // Repeating a floor never passes this test, so it brings no reward and adds no time. The
    // seconds are a sum over the floors cleared for the first time: 812 and a new floor in 95 make
    // 907.
    if (won && floor > progress[cleared]) {
      progress[cleared] = floor;
      progress[seconds] += static_cast<int>(runTime() - begun);
      reward(player, stacksOf(mydb_wuxumijing_tbl[floor][columnOfClass("战士奖励", player.character.job)]));
    }
    // From here on, enter() accepts the next floor although the hero is still in the instance.
    over = true;
    tell();
    dungeons::FloorEnds ends;
    ends.set_kind(IST_WXMJ);
    ends.set_won(won);
    ends.set_usetime(static_cast<int>(runTime() - begun));
    player.reply(ends);
  }

  Player& player;
  std::map<int, int>& progress;
  events::DisorderedRealm state;
  double begun = 0;
  bool over = false;  // the fight is over, but the hero is still on the floor
};

// Both handlers hold the realm, which keeps it alive for the callbacks that the arena calls.
const Feature feature{[](Player& player) {
  const auto realm = std::make_shared<Realm>(player);
  player.on<events::EnterDisorderedRealm>([realm](const auto& request) { return realm->enter(request.repeat()); });
  player.on<events::ClaimRealmPrize>([realm](const auto&) { return realm->claim(); });
}};

// The hero's entry is read anew for each request, so the ranking shows floors cleared since the
// last one. The other entries are fixed.
const Service ranks{"GetInfo/AllSecretPlaceRet.php", [](const HttpRequest&) {
                      return rankingWith(
                          {{"醉卧长安", 28, 5184}, {"独孤问天", 26, 4877}, {"沐晚晴", 21, 3599}, {"青丘月", 5, 790}},
                          {"key", "value", "insval", "usesecs"}, [](PracticeCharacter& hero) {
                            std::map<int, int>& progress = progressOf(hero);
                            return StatisticsEntry{.amount = progress[cleared], .seconds = progress[seconds]};
                          });
                    }};

}  // namespace

// Goes through progressOf() so that the starting values count even if no Realm has been created
// for the character yet.
int floorsOfRealm(PracticeCharacter& character) { return progressOf(character)[cleared]; }
