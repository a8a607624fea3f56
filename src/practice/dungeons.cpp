// The stages of the story in the practice world: three waves of monsters on a map of their own.
#include "state/dungeons.h"

#include <algorithm>
#include <random>

#include "base/tables.h"
#include "base/text.h"
#include "practice/belongings.h"
#include "practice/player.h"
#include "proto/dungeons.pb.h"
#include "proto/fight.pb.h"

namespace {

constexpr int gold = 701001, experience = 701003;
constexpr int packSize = 4, secondsBetweenWaves = 3;
constexpr double strengths[] = {1, 1.7, 2.6};  // by difficulty

// Who waits on each map: three kinds of monsters, and the boss of a sub-chapter's last stage.
struct Dwellers {
  int map, kinds[3], boss;
};
constexpr Dwellers dwellers[] = {{2001, {31001, 31002, 31003}, 31011}, {2002, {31101, 31102, 31103}, 31111}};

// What a newcomer has cleared already: the difficulties of the first stages.
constexpr int clearedAtFirst[] = {2, 2, 2, 2, 2, 1, 1, 0, 0, 0};

class Dungeons {
 public:
  explicit Dungeons(Player& player) : player(player), character(player.character) {
    if (character.stages.empty()) {
      int stage = Instances::getOnlyIndex(1, storyLine, 1, 1);
      for (const int difficulty : clearedAtFirst) {
        character.stages[stage] = difficulty;
        stage = Instances::getNextStageOnlyID(stage);
      }
    }
    dungeons::Stages all;
    for (const auto& [stage, difficulty] : character.stages) add(all, stage, difficulty);
    for (const auto& [subId, place] : character.spiritRewards) add(all, std::pair(subId, place));
    player.reply(all);
  }

  void challenge(const logic::ChallengeStage& request) {
    const TableRow row = mydb_pinsinfo_tbl[request.onlyid()];
    const int cost = row["消耗体力"];
    if (!row || request.difficulty() < 0 || request.difficulty() > row["最大难度"] || character.stamina < cost) return;
    if (!player.instance) cameFrom = {player.at.mapId, player.at.cell};
    spendStamina(cost);
    stage = row;
    difficulty = request.difficulty();
    player.instance = row["挂接副本"];
    const TableRow instance = mydb_instanceinfo_tbl[player.instance];
    const int mapId = instance["关联地图ID|RMap"];
    const TableRow map = mydb_mapinfo_tbl[mapId];
    player.restore(player.hero.dwmaxhp(), player.hero.dwmaxmp());
    player.isTaken(mapId, {map["传送点坐标X|dwTransmitx"], map["传送点坐标Y|dwTransmity"]});

    const int seconds = instance["副本时间|TimeLong"] / 1000;
    dungeons::InStage entered;
    entered.set_onlyid(request.onlyid());
    entered.set_difficulty(difficulty);
    entered.set_seconds(seconds);
    player.reply(entered);
    way.clear();
    const std::string points = instance["路点"];
    for (const Cell point : Split(points, "-")) way.push_back({Split(point, "|")[0], Split(point, "|")[1]});
    wave = 0;
    endsAt = runTime() + seconds;
    prepareWave();
  }

  void leave() {
    if (!player.instance) return;
    player.instance = 0;
    stage = {};
    player.restore(player.hero.dwmaxhp(), player.hero.dwmaxmp());
    player.isTaken(cameFrom.mapId, cameFrom.cell);
    player.reply(dungeons::InStage());
  }

  void pass() {
    if (!stage) return;
    if (waveComesAt && runTime() >= waveComesAt) sendWave();
    if (runTime() >= endsAt) end(false);
  }

  void countKill() {
    if (!stage || --left > 0) return;
    wave < static_cast<int>(way.size()) ? prepareWave() : end(true);
  }

  void end(bool won) {
    if (!stage) return;
    const int id = stage.key();
    dungeons::StageEnds ends;
    ends.set_onlyid(id);
    ends.set_won(won);
    if (won) {
      settle(stage, *ends.mutable_gains());
      const auto known = character.stages.try_emplace(id, difficulty).first;
      known->second = std::max(known->second, difficulty);
      dungeons::Stages changed;
      add(changed, id, known->second);
      player.reply(changed);
    }
    stage = {};
    player.reply(ends);
  }

  void sweep(const dungeons::Sweep& request) {
    const TableRow row = mydb_pinsinfo_tbl[request.onlyid()];
    const auto cleared = character.stages.find(request.onlyid());
    if (!row || cleared == character.stages.end() || cleared->second < request.difficulty()) return;
    const int cost = row["消耗体力"], times = std::min(request.times(), cost > 0 ? character.stamina / cost : 10);
    if (times < 1) return;
    spendStamina(times * cost);
    dungeons::Swept swept;
    for (int run = 1; run <= times; ++run) {
      dungeons::Gains& gains = *swept.add_runs();
      settle(row, gains);
      gains.set_subindex(run);
    }
    player.reply(swept);
  }

  void claim(const logic::ClaimSpiritReward& request) {
    const std::vector<TableRow> rewards = Instances::spiritRewards(request.subid());
    const int place = request.place();
    if (place < 1 || place > static_cast<int>(rewards.size())) return;
    int spirits = 0;
    for (const auto& [id, difficulty] : character.stages)
      if (mydb_pinsinfo_tbl[id]["子章节"] == request.subid()) spirits += difficulty + 1;
    const TableRow row = rewards[place - 1];
    if (spirits < row["所需灵气"] || !character.spiritRewards.insert({request.subid(), place}).second) return;
    std::vector<Stack> things;
    for (const Cell entry : Split(row["奖励"], "|")) things.push_back({Split(entry, "-")[0], Split(entry, "-")[1]});
    reward(player, things);
    dungeons::Stages changed;
    add(changed, std::pair(request.subid(), place));
    player.reply(changed);
  }

 private:
  static void add(dungeons::Stages& told, int stage, int difficulty) {
    auto& cleared = *told.add_cleared();
    cleared.set_onlyid(stage);
    cleared.set_nhard(difficulty);
  }
  static void add(dungeons::Stages& told, std::pair<int, int> reward) {
    auto& claimed = *told.add_claimed();
    claimed.set_subid(reward.first);
    claimed.set_place(reward.second);
  }

  void spendStamina(int cost) {
    player.hero.set_nbodynum(character.stamina -= cost);
    logic::HeroRecord changed;
    changed.set_nbodynum(character.stamina);
    player.reply(changed);
  }

  void prepareWave() {
    dungeons::stPInsPlayerWaveNotice notice;
    notice.set_waveid(++wave);
    notice.set_maxwave(static_cast<int>(way.size()));
    player.reply(notice);
    dungeons::WaveCountsDown soon;
    soon.set_seconds(secondsBetweenWaves);
    player.reply(soon);
    waveComesAt = runTime() + secondsBetweenWaves;
  }

  void sendWave() {
    waveComesAt = 0;
    const auto here = std::ranges::find(dwellers, player.at.mapId, &Dwellers::map);
    if (here == std::end(dwellers)) return end(true);
    const MapCell cell = way[wave - 1];
    const double strength = strengths[std::clamp(difficulty, 0, 2)];
    constexpr int lastStage = 4;
    const bool withBoss = wave == static_cast<int>(way.size()) &&
                          (stage["副本显示顺序"] == lastStage || stage["副本类型"] == eliteLine);
    left = packSize;
    for (int i = 0; i < packSize - withBoss; ++i) player.monsterAppears(here->kinds[(wave - 1 + i) % 3], cell, strength);
    if (withBoss) player.monsterAppears(here->boss, cell, strength);
  }

  // Gives what one run of a stage brings.
  void settle(const TableRow& row, dungeons::Gains& gains) {
    gains.set_subindex(1);
    gains.set_gold(row["金币"].integer());
    gains.set_exp(exp_table_index(character.level, character.job)["剧情副本经验"].integer());
    gains.set_soul(row["魂魄"].integer());
    std::vector<Stack> things{{gold, static_cast<int>(gains.gold())},
                              {experience, static_cast<int>(gains.exp())}};
    for (const Cell entry : Split(row["奖励显示"], "|")) {
      const Pieces parts = Split(entry, "-");
      if (parts[2] != character.job || std::uniform_int_distribution(0, 2)(random) == 0) continue;
      auto& drop = *gains.add_items();
      drop.set_itemid(parts[0]);
      drop.set_itemcount(parts[1]);
      things.push_back({parts[0], parts[1]});
    }
    reward(player, things);
  }

  Player& player;
  PracticeCharacter& character;
  struct {
    int mapId = 0;
    MapCell cell;
  } cameFrom;
  TableRow stage;  // that he is fighting for
  int difficulty = 0, wave = 0, left = 0;
  std::vector<MapCell> way;
  double waveComesAt = 0, endsAt = 0;
  std::minstd_rand random;
};

const Feature dungeon{[](Player& player) {
  const auto dungeons = std::make_shared<Dungeons>(player);
  player.on<logic::ChallengeStage>([=](const auto& request) { dungeons->challenge(request); });
  player.on<logic::ClaimSpiritReward>([=](const auto& request) { dungeons->claim(request); });
  player.on<dungeons::Sweep>([=](const auto& request) { dungeons->sweep(request); });
  player.on<fight::LeaveInstance>([=, &player](const auto&) { player.instance ? dungeons->leave() : player.leaves(); });
  player.listen(player.slays, [=](int) { dungeons->countKill(); });
  player.listen(player.falls, [=] { dungeons->end(false); });
  player.every(0.5, [=] { dungeons->pass(); });
}};

}  // namespace
