// The daily dungeons of the practice world. The player claims the reward of a run after the hero has left the dungeon.
#include "state/beads.h"
#include "state/daily_dungeons.h"

#include <algorithm>

#include "base/tables.h"
#include "practice/arena.h"
#include "practice/belongings.h"
#include "practice/daily_tasks.h"
#include "practice/deeds.h"
#include "practice/game_server.h"
#include "practice/kept.h"
#include "practice/money.h"
#include "practice/prices.h"
#include "practice/today.h"
#include "proto/dungeons.pb.h"
#include "proto/logic.pb.h"
#include "state/features.h"
#include "state/known_items.h"

namespace {

// A kind without a deed is left out twice: finish() counts nothing for it, and worth() doesn't
// apply the multiplier of the activity.
struct Kind {
  int dungeon, prize, waves, pack, timesADay = 1;
  const char* deed = "";  // the name under which activities count it (practice/deeds.h)
};
constexpr Kind kinds[] = {{DTT_NEIGONG, GRT_NEIGONG, 20, 3, 1, "内功副本"},
                          {DTT_SOUL, items::fightSoulPill, 20, 3, 1, "斗魂副本"},
                          {DTT_EXP, GRT_EXP, 10, 4, 2, "经验副本"},
                          {DTT_WING, items::wingCharm, 3, 4},
                          {DTT_GEM, GRT_GEMRES, 20, 3},
                          {DTT_GOLD, items::trueQiPill, 15, 3},
                          {DTT_COMPANY, items::rareFruit, 20, 3}};

class Daily {
 public:
  explicit Daily(Player& player) : player(player) { recall(kept(), waiting); }

  // Each dungeon can be won a limited number of times a day. If the hero has ever cleared it, the player can have its reward
  // without a fight.
  Refusal begin(const dungeons::DailyDungeon& request) {
    const int dungeon = request.dailykind();
    const auto found = std::ranges::find(kinds, dungeon, &Kind::dungeon);
    if (found == std::end(kinds)) return Refusal::notPossible;
    // Only a win or a sweep raises doneToday. A lost or abandoned run uses up no attempt, and the
    // next run goes on from the waves already beaten.
    if (left(*found) < 1) return Refusal::doneToday;
    if (!request.sweep()) {
      enter(*found);
    } else {
      if (player.instance == instanceOf(dungeon)) return Refusal::stillUnderWay;  // it would bring its reward twice
      if (!isCleared(dungeon)) return Refusal::notPossible;
      std::int64_t all = 0;
      // A sweep pays only for the waves that haven't been beaten yet, as settle() hands out the
      // others. With 5 of the 20 waves of the gem dungeon beaten, it adds up waves 5 to 19. The
      // exchange also sets the count to 0, so that a further run today begins at the first wave.
      for (int wave = std::exchange(beatenToday(dungeon), 0); wave < found->waves; ++wave) {
        all += worth(*found, wave);
        if (dungeon == DTT_EXP) doesTask(DailyTask::experienceWave);
      }
      reward(player, {{found->prize, all}});
      ++doneToday(dungeon);
      finish(*found);
    }
    return Refusal::none;
  }

  // Continues the dungeon at the first wave that hasn't been beaten today. The previous dungeon
  // must be left before choose() and run.Clear(), because settle() still reads its kind, beaten
  // and run.
  void enter(const Kind& wanted) {
    if (player.instance) arenaOf(player).leave();  // so that the reward of another daily dungeon isn't lost
    const int dungeon = wanted.dungeon;
    choose(wanted);
    run.Clear();
    run.set_dailykind(dungeon);
    run.set_prizetype(kind.prize);
    run.set_maxwave(kind.waves);
    run.set_nowwave(beaten);
    // With 5 of 20 waves beaten and 3 monsters in a wave, 45 monsters remain.
    run.set_total((kind.waves - beaten) * kind.pack);
    arenaOf(player).begin({.instance = instanceOf(dungeon),
                           .waves = kind.waves - beaten,
                           .pack = kind.pack,
                           .waveComes = [this](int, int) { comes(); },
                           .falls = [this](int left, int monster) { falls(left, monster); },
                           .ends = [this](bool won) { ends(won); },
                           .left = [this] { left(); }});
    tell();
  }

  // Pays the waiting reward once, twice or three times, by the clamped number in the request plus
  // one. The price is taken first, and waiting is cleared only after the payment, so a refused
  // charge leaves the reward to be claimed later.
  Refusal claim(const dungeons::ClaimDailyReward& request) {
    const Claim claim = static_cast<Claim>(std::clamp(request.multiple(), 0, 2));
    if (request.instype() != waiting.instype()) return Refusal::notPossible;
    // Doubling costs gold unless the month card still has days left. Tripling costs ingots even
    // with the card.
    const bool pays = claim == twice && player.hero.monthcardleftdays() == 0;
    const Refusal refusal = claim == thrice ? charge(player, {{ingots, static_cast<int>(waiting.yb())}})
                                            : charge(player, {}, pays ? waiting.gold() : 0);
    if (refusal != Refusal::none) return refusal;
    reward(player, {{waiting.valuetype(), waiting.value() * (claim + 1)}});
    waiting.Clear();
    tellReward();
    return Refusal::none;
  }
  // Offers a reward that waits when the player enters the world, also that of a run during which the player logged out. On the
  // server for matches, it would only be in the way.
  void offerReward() {
    if (isMatchServer()) return;
    // While the hero is in an instance, run may describe a fight that goes on, so the saved copy
    // mustn't replace it.
    if (!player.instance) recall(unpaid(), run);
    const auto broken = std::ranges::find(kinds, run.dailykind(), &Kind::dungeon);
    if (!player.instance && broken != std::end(kinds)) {
      // settle() needs kind, beaten and day, which aren't part of the saved run. choose() restores
      // them from the table and from today's count.
      choose(*broken);
      settle();
    } else if (waiting.value()) {
      tellReward();
    }
  }

  void tellSweeps() {
    dungeons::Sweeps all;
    for (const Kind& known : kinds) {
      auto& sweep = *all.add_sweeps();
      sweep.set_dailykind(known.dungeon);
      sweep.set_can(isCleared(known.dungeon));
      sweep.set_left(left(known));
      if (known.dungeon != DTT_EXP) continue;
      logic::DailyTimes times;
      auto& told = *times.add_functions();
      told.set_id(features::experienceDungeon);
      // Derived from left(), which doesn't go below 0, so the number told can't exceed the limit.
      // With 2 times a day and 1 left, it is 1.
      told.set_done(known.timesADay - left(known));
      told.set_limit(known.timesADay);
      player.reply(times);
    }
    player.reply(all);
  }

 private:
  static int instanceOf(int dungeon) {
    constexpr int first = 6100;
    return first + (dungeon == DTT_WING ? 0 : dungeon);
  }
  int& doneToday(int dungeon) { return ::doneToday(player.character, "dungeons")[dungeon]; }
  // The waves of an unfinished run, counted from 0, which is also the index of the next wave to
  // fight. The wing dungeon isn't entered here by falls(), so it starts from its first wave each
  // time.
  int& beatenToday(int dungeon) { return ::doneToday(player.character, "dungeon waves")[dungeon]; }
  void choose(const Kind& wanted) {
    kind = wanted;
    beaten = beatenToday(kind.dungeon);
    day = today();
  }
  bool isOfToday() const { return day == today(); }  // a run that began yesterday takes nothing from today's
  int left(const Kind& kind) { return std::max(0, kind.timesADay - doneToday(kind.dungeon)); }
  std::map<int, int>& cleared() { return player.character.grown["cleared dungeons"]; }
  bool isCleared(int dungeon) {
    return fromBefore(player.character, dungeon == DTT_EXP || dungeon == DTT_GOLD) || cleared()[dungeon];
  }
  // Both a win and a sweep end here. The callers raise doneToday before, and the dungeon is marked
  // as cleared first, so that tellSweeps() already reports the new state.
  void finish(const Kind& done) {
    cleared()[done.dungeon] = 1;
    if (*done.deed) doesDeed(player.character, done.deed);
    saveAccountsSoon();
    tellSweeps();
  }

  void tell() {
    run.set_lefttime(arenaOf(player).secondsLeft());
    player.reply(run);
  }

  void comes() {
    const int wave = beaten + 1;
    // Counted from 0, unlike wave, because falls() passes it to worth() as the index of the
    // reward.
    run.set_nowwave(beaten);
    run.clear_monsters();
    // Goes round three kinds of monsters, starting one further with each wave. The first wave with
    // a pack of 4 has 805102, 805103, 805101 and 805102 again.
    for (int i = 0; i < kind.pack; ++i) run.add_monsters(805101 + (wave + i) % 3);
    tell();
  }

  void falls(int left, int monster) {
    run.set_killed(run.killed() + 1);
    auto& standing = *run.mutable_monsters();
    // Removes one entry only, since a pack of 4 has two monsters with the same id.
    if (const auto fallen = std::ranges::find(standing, monster); fallen != standing.end()) standing.erase(fallen);
    if (left == 0) {
      run.set_prizeungot(run.prizeungot() + worth(kind, run.nowwave()));
      ++beaten;
      if (isOfToday() && kind.dungeon != DTT_WING) beatenToday(kind.dungeon) = beaten;
      if (kind.dungeon == DTT_EXP) doesTask(DailyTask::experienceWave);
      // Saves the run after each wave, so that its reward outlasts a logout. The wing dungeon is
      // saved only when all its waves are beaten. As settle() pays nothing without a saved run,
      // leaving it early brings no reward.
      if (kind.dungeon != DTT_WING || beaten == kind.waves) keep(unpaid(), run);
    }
    tell();
  }

  std::int64_t worth(const Kind& kind, int wave) const {
    // Waves from index 19 on share the last value used.
    const double value = dayins_tbl_index(kind.prize, std::min(wave, 19))["奖励数值"];
    const double factor = kind.dungeon == DTT_EXP ? double(mydb_ball_tbl[player.character.level]["每日副本额外数值"]) : 1;
    // An activity multiplies the rewards of the dungeons that other activities count.
    const double thousandths = *kind.deed ? pricesOf(PageType::dungeonsOfAll)["关键字3|key3"].number() : 0;
    // The activity gives its multiplier in thousandths: 1500 pays one and a half times as much. A
    // value of 0 leaves the reward unchanged. The fraction is cut off only after all factors are
    // multiplied.
    return static_cast<std::int64_t>(value * factor * (thousandths > 0 ? thousandths / 1000 : 1));
  }

  void ends(bool won) {
    run.set_won(won);
    tell();
    if (won && isOfToday()) ++doneToday(kind.dungeon);
    if (won) finish(kind);
    // A defeated hero is taken out at once, which still leads to the reward for the waves beaten.
    // After a win, the hero isn't taken out here.
    if (refuse(player, won ? Refusal::none : Refusal::defeated)) arenaOf(player).leave();
  }

  void left() {
    player.reply(dungeons::DailyRun());
    settle();
  }
  // Turns the saved run into the reward that waits. It runs when the hero leaves, or at the next
  // login if the run was broken off.
  void settle() {
    // After a complete run, the next one today must start from the first wave. An incomplete run
    // keeps its count.
    if (isOfToday() && beaten == kind.waves) beatenToday(kind.dungeon) = 0;
    // Taking the saved run out before paying keeps it from being settled a second time. If no wave
    // was saved, there is nothing to offer.
    if (std::exchange(unpaid(), {}).empty()) return;
    if (waiting.value()) reward(player, {{waiting.valuetype(), waiting.value()}});  // only one reward can wait
    waiting.set_instype(kind.dungeon);
    waiting.set_valuetype(kind.prize);
    waiting.set_value(run.prizeungot());
    // The price in ingots for tripling the reward; the next line sets the price in gold for
    // doubling it. claim() charges what is stored here.
    waiting.set_yb(200);
    waiting.set_gold(200'000);
    tellReward();
  }
  std::map<int, int>& kept() { return player.character.grown["dungeon reward"]; }
  std::map<int, int>& unpaid() { return player.character.grown["dungeon run"]; }
  void tellReward() {
    keep(kept(), waiting);
    player.reply(waiting);
  }

  Player& player;
  Kind kind{};
  dungeons::DailyRun run;
  int beaten = 0;                 // waves; the next run today goes on from there
  int day = 0;                    // on which the run began
  dungeons::DailyReward waiting;  // to be claimed
};

// The handlers share one Daily and keep it alive, which the callbacks given to the arena rely on,
// as they hold only a plain pointer to it.
const Feature daily{[](Player& player) {
  const auto daily = std::make_shared<Daily>(player);
  player.on<dungeons::DailyDungeon>([=](const auto& request) { return daily->begin(request); });
  player.on<dungeons::ClaimDailyReward>([=](const auto& request) { return daily->claim(request); });
  eachDay(player, [=] { daily->tellSweeps(); });
  player.every(1, [=] {
    daily->offerReward();
    return false;
  });
}};

}  // namespace
