// The daily dungeons of the practice world. What a run has earned waits for its claim once the hero is out.
#include "state/daily_dungeons.h"

#include <algorithm>

#include "base/tables.h"
#include "practice/arena.h"
#include "practice/belongings.h"
#include "practice/today.h"
#include "proto/dungeons.pb.h"

namespace {

constexpr int ingots = 701002;

struct Kind {
  int dungeon, prize, waves, pack;
};
constexpr Kind kinds[] = {{DTT_NEIGONG, 701015, 20, 3}, {DTT_SOUL, 809001, 20, 3}, {DTT_EXP, 701003, 10, 4},
                          {DTT_WING, 809002, 3, 4},     {DTT_GEM, 701018, 20, 3},  {DTT_GOLD, 809003, 15, 3},
                          {DTT_COMPANY, 809004, 20, 3}};

class Daily {
 public:
  explicit Daily(Player& player) : player(player) { tellSweeps(); }

  // Each is won once a day. Whoever has ever cleared one may have its reward without a fight.
  void begin(const dungeons::DailyDungeon& request) {
    const int dungeon = request.dailykind();
    const auto found = std::ranges::find(kinds, dungeon, &Kind::dungeon);
    if (found == std::end(kinds)) return;
    if (doneToday(player.character, "dungeons")[dungeon]) {
      refuse(player, Refusal::doneToday);
    } else if (!request.sweep()) {
      enter(*found);
    } else if (!refuse(player, isCleared(dungeon) ? Refusal::none : Refusal::notPossible)) {
      reward(player, {{701001, 50'000}, {702002, 5}});
      finish(dungeon);
    }
  }

  void enter(const Kind& wanted) {
    const int dungeon = wanted.dungeon;
    kind = wanted;
    run.Clear();
    run.set_dailykind(dungeon);
    run.set_prizetype(kind.prize);
    run.set_maxwave(kind.waves);
    run.set_total(kind.waves * kind.pack);
    constexpr int firstInstance = 6100;
    arenaOf(player).begin({.instance = firstInstance + (dungeon == DTT_WING ? 0 : dungeon),
                           .waves = kind.waves,
                           .pack = kind.pack,
                           .waveComes = [this](int wave, int) { comes(wave); },
                           .falls = [this](int left) { falls(left); },
                           .ends = [this](bool won) { ends(won); },
                           .left = [this] { left(); }});
    tell();
  }

  void claim(const dungeons::ClaimDailyReward& request) {
    const Claim claim = static_cast<Claim>(std::clamp(request.multiple(), 0, 2));
    if (refuse(player, request.instype() == waiting.instype() ? Refusal::none : Refusal::notPossible)) return;
    const bool hasMonthCard = player.hero.monthcardleftdays() > 0;
    if (claim == twice && !hasMonthCard && !spend(player, {}, waiting.gold())) return;
    if (claim == thrice && !spend(player, {{ingots, static_cast<int>(waiting.yb())}})) return;
    reward(player, {{waiting.valuetype(), static_cast<int>(waiting.value() * (claim + 1))}});
    waiting.Clear();
    player.reply(waiting);
  }

 private:
  std::map<int, int>& cleared() { return player.character.grown["cleared dungeons"]; }
  bool isCleared(int dungeon) { return dungeon == DTT_EXP || dungeon == DTT_GOLD || cleared()[dungeon]; }
  void finish(int dungeon) {
    cleared()[dungeon] = doneToday(player.character, "dungeons")[dungeon] = 1;
    saveAccountsSoon();
    tellSweeps();
  }
  void tellSweeps() {
    dungeons::Sweeps all;
    for (const Kind& known : kinds) {
      auto& sweep = *all.add_sweeps();
      sweep.set_dailykind(known.dungeon);
      sweep.set_can(isCleared(known.dungeon));
      sweep.set_left(doneToday(player.character, "dungeons")[known.dungeon] ? 0 : 1);
    }
    player.reply(all);
  }

  void tell() {
    run.set_lefttime(arenaOf(player).secondsLeft());
    player.reply(run);
  }

  void comes(int wave) {
    run.set_nowwave(wave - 1);
    run.clear_monsters();
    for (int i = 0; i < kind.pack; ++i) run.add_monsters(805101 + (wave + i) % 3);
    tell();
  }

  void falls(int left) {
    run.set_killed(run.killed() + 1);
    if (!run.monsters().empty()) run.mutable_monsters()->RemoveLast();
    if (left == 0) run.set_prizeungot(run.prizeungot() + worth(run.nowwave()));
    tell();
  }

  std::int64_t worth(int wave) const {
    const double value = dayins_tbl_index(kind.prize, std::min(wave, 19))["奖励数值"];
    const double factor = kind.dungeon == DTT_EXP ? double(mydb_ball_tbl[player.character.level]["每日副本额外数值"]) : 1;
    return static_cast<std::int64_t>(value * factor);
  }

  void ends(bool won) {
    run.set_won(won);
    tell();
    if (won) finish(kind.dungeon);
    if (refuse(player, won ? Refusal::none : Refusal::defeated)) arenaOf(player).leave();
  }

  void left() {
    player.reply(dungeons::DailyRun());
    if (run.prizeungot() == 0) return;
    waiting.set_instype(kind.dungeon);
    waiting.set_valuetype(kind.prize);
    waiting.set_value(run.prizeungot());
    waiting.set_yb(200);
    waiting.set_gold(200'000);
    player.reply(waiting);
  }

  Player& player;
  Kind kind{};
  dungeons::DailyRun run;
  dungeons::DailyReward waiting;
};

const Feature daily{[](Player& player) {
  const auto daily = std::make_shared<Daily>(player);
  player.on<dungeons::DailyDungeon>([=](const auto& request) { daily->begin(request); });
  player.on<dungeons::ClaimDailyReward>([=](const auto& request) { daily->claim(request); });
}};

}  // namespace
