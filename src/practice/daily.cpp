// The daily dungeons of the practice world. What a run has earned waits for its claim once the hero is out.
#include "state/daily_dungeons.h"

#include <algorithm>

#include "base/tables.h"
#include "practice/arena.h"
#include "practice/belongings.h"
#include "proto/dungeons.pb.h"

namespace {

struct Kind {
  int dungeon, prize, waves, pack;
};
constexpr Kind kinds[] = {{DTT_NEIGONG, 701015, 20, 3}, {DTT_SOUL, 809001, 20, 3}, {DTT_EXP, 701003, 10, 4},
                          {DTT_WING, 809002, 3, 4},     {DTT_GEM, 701018, 20, 3},  {DTT_GOLD, 809003, 15, 3},
                          {DTT_COMPANY, 809004, 20, 3}};

class Daily {
 public:
  explicit Daily(Player& player) : player(player) {}

  void enter(int dungeon) {
    const auto found = std::ranges::find(kinds, dungeon, &Kind::dungeon);
    if (found == std::end(kinds)) return;
    kind = *found;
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
    const int times = std::clamp(request.multiple(), 0, 2) + 1;
    if (request.instype() != waiting.instype()) return;
    if (times == 2 && !spend(player, {}, waiting.gold())) return;
    if (times == 3) {
      if (player.character.ingots < waiting.yb()) return;
      player.character.ingots -= waiting.yb();
    }
    reward(player, {{waiting.valuetype(), static_cast<int>(waiting.value() * times)}});
    waiting.Clear();
    player.reply(waiting);
  }

 private:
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
    if (!won) arenaOf(player).leave();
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

std::weak_ptr<Daily> present;

const Feature daily{[](Player& player) {
  const auto daily = std::make_shared<Daily>(player);
  present = daily;
  player.on<dungeons::ClaimDailyReward>([=](const auto& request) { daily->claim(request); });
}};

}  // namespace

void enterDailyDungeon(int dungeon) {
  if (const auto daily = present.lock()) daily->enter(dungeon);
}
