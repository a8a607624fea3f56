// The stages of the story in the practice world.
#include "state/dungeons.h"

#include <algorithm>

#include "base/random.h"
#include "base/tables.h"
#include "base/text.h"
#include "practice/arena.h"
#include "practice/belongings.h"
#include "practice/bosses.h"
#include "practice/changes.h"
#include "practice/daily_tasks.h"
#include "practice/money.h"
#include "practice/rights.h"
#include "practice/today.h"
#include "proto/dungeons.pb.h"
#include "state/stamina.h"

namespace {

// Runs the stages of the story: entering a stage, sweeping a cleared one, buying more stamina or
// elite attempts, and claiming a chapter's rewards. challenge() checks and charges, then hands the
// fight to the arena, whose callbacks report waves and call end(); a win goes through settle(),
// which sweep() uses too. Cleared stages and claimed rewards are stored in the character, and the
// day's counts come from today(). The client gets the full list of stages once, at construction,
// and later just the changed entries.
constexpr int elitesForSale = 5, staminaForSale = 6;  // each day
constexpr double strengths[] = {1, 1.7, 2.6};         // by difficulty

// A veteran begins with the first stages cleared, up to these difficulties.
constexpr int clearedAtFirst[] = {2, 2, 2, 2, 2, 1, 1, 0, 0, 0};

// Somebody who speaks to the hero at the beginning of a chapter.
struct Speaker {
  int instance;
  const char *name, *words, *face;
};
constexpr Speaker speakers[] = {{1011, "神秘剑客", "少侠留步。前面的竹林里藏着一伙山贼，他们的首领可不好对付。", "jianke.png"},
                                {2011, "逃出的乡勇", "黑风寨把乡亲们都关进了水牢，求少侠救救他们！", "xiangyong.png"},
                                {3011, "守墓老人", "墓道里机关重重，魔影又已苏醒，千万当心脚下。", "laoren.png"}};

// Returns the boss that a stage asks the hero to beat; 0: none.
int bossOf(const TableRow& stage) {
  constexpr std::string_view beat = "击败";
  // The first goal with this prefix decides, and what follows the prefix is taken as the boss's
  // name.
  for (const Cell goal : Split(stage["显示内容"], "|"))
    if (goal.text().starts_with(beat)) return bossOfStages(goal.text().substr(beat.size()));
  return 0;
}

class Dungeons {
 public:
  explicit Dungeons(Player& player) : player(player), character(player.character) {
    // Follows the story from its first stage through the ten entries: five at difficulty 2, two at
    // 1 and three at 0. A character who has cleared a stage is left alone.
    if (character.stages.empty() && character.veteran) {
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
    tellWhenever(player, [this] { return character.vip; }, [this] { tellEliteTimes(); });
  }
  void tellTimes() {
    tellEliteTimes();
    tellStaminaTimes();
  }

  Refusal buyStamina() {
    // A reference into the day's counts, so raising it below records the purchase. The price
    // depends on it too: the third purchase is charged as number 3.
    int& bought = today(staminaBought);
    if (bought >= staminaForSale) return Refusal::soldOut;
    const Refusal refusal = charge(player, {{ingots, static_cast<int>(staminaPrice(bought + 1))}});
    if (refusal != Refusal::none) return refusal;
    ++bought;
    stamina.buy(staminaAtOnce());
    tellStamina();
    tellStaminaTimes();
    return Refusal::none;
  }

  void rest() {
    // The day's stamina must be added once a day, however often this is called.
    if (!isFirstCallToday(character, "stamina")) return;
    stamina.beginDay();
    tellStamina();
  }

  Refusal challenge(const logic::ChallengeStage& request) {
    const int id = request.onlyid(), difficulty = request.difficulty();
    const TableRow row = mydb_pinsinfo_tbl[id];
    const int cost = row["消耗体力"];
    const bool elite = row["副本类型"] == eliteLine;
    if (!row || difficulty < 0 || difficulty > row["最大难度"]) return Refusal::notPossible;
    // Stamina is checked here because spendStamina() subtracts without looking.
    if (!isOpen(id, difficulty) || character.stamina < cost) return Refusal::notPossible;
    if (elite) {
      if (elitesLeft() < 1) return Refusal::doneToday;
      // The attempt is used up on entering, as is the stamina below, so a defeat costs both.
      ++today(elites);
      tellEliteTimes();
    }
    spendStamina(cost);
    if (!elite) doesTask(DailyTask::story);
    const std::vector<int> stages = Instances::stages(row["大章节"], storyLine, row["子章节"]);
    Arena& arena = arenaOf(player);
    // The callbacks outlive this call, so they hold copies of `id` and `difficulty`. They also use
    // `this`, so the Dungeons object must exist until the arena is left.
    arena.begin({.instance = row["挂接副本"],
                 .level = row["挑战等级"],
                 .strength = strengths[std::clamp(difficulty, 0, 2)],
                 .withBoss = elite || stages.back() == id,
                 .boss = bossOf(row),
                 .waveComes = [this](int wave, int waves) { tellWave(wave, waves); },
                 .ends = [=, this](bool won) { end(id, difficulty, won); },
                 .left = [this] { player.reply(dungeons::InStage()); }});
    dungeons::InStage entered;
    entered.set_onlyid(id);
    entered.set_difficulty(difficulty);
    // Can be asked only after begin(), which starts the fight whose time is meant.
    entered.set_seconds(arena.secondsLeft());
    player.reply(entered);
    for (const Speaker& speaker : speakers)
      if (row["挂接副本"] == speaker.instance) speak(speaker);
    return Refusal::none;
  }

  void end(int id, int difficulty, bool won) {
    dungeons::StageEnds ends;
    ends.set_onlyid(id);
    ends.set_won(won);
    if (won) {
      settle(mydb_pinsinfo_tbl[id], *ends.mutable_gains());
      // try_emplace() adds a new stage but leaves a known one as it is, and max() then keeps the
      // best result: a stage cleared at 2 stays at 2 after a win at 0.
      const auto known = character.stages.try_emplace(id, difficulty).first;
      known->second = std::max(known->second, difficulty);
      dungeons::Stages changed;
      add(changed, id, known->second);
      player.reply(changed);
    }
    player.reply(ends);
  }

  Refusal buyElite() {
    // Bought attempts are counted apart from used ones; elitesLeft() brings the two together.
    int& bought = today(elitesBought);
    if (bought >= elitesForSale) return Refusal::soldOut;
    const Refusal refusal = charge(player, {{ingots, static_cast<int>(purchasePrice(bought + 1, "英雄副本购买价格"))}});
    if (refusal != Refusal::none) return refusal;
    ++bought;
    tellEliteTimes();
    return Refusal::none;
  }

  Refusal sweep(const dungeons::Sweep& request) {
    const TableRow row = mydb_pinsinfo_tbl[request.onlyid()];
    const auto cleared = character.stages.find(request.onlyid());
    // Cuts the request down to what the stamina allows: 50 stamina at a cost of 8 gives 6 runs,
    // even if 10 were asked for. A stage without a cost is limited to 10 runs, which also avoids
    // dividing by zero.
    const int cost = row["消耗体力"], times = std::min(request.times(), cost > 0 ? character.stamina / cost : 10);
    if (!row || cleared == character.stages.end() || cleared->second < request.difficulty() || times < 1)
      return Refusal::notPossible;
    spendStamina(times * cost);
    dungeons::Swept swept;
    for (int run = 1; run <= times; ++run) {
      dungeons::Gains& gains = *swept.add_runs();
      settle(row, gains);
      // Has to follow settle(), which sets the index to 1 for a single run.
      gains.set_subindex(run);
    }
    player.reply(swept);
    return Refusal::none;
  }

  Refusal claim(const logic::ClaimSpiritReward& request) {
    const std::vector<TableRow> rewards = Instances::spiritRewards(request.subid());
    const int place = request.place();
    // Places count from 1, so place 1 is rewards[0].
    if (place < 1 || place > static_cast<int>(rewards.size())) return Refusal::notPossible;
    int spirits = 0;
    // A cleared stage is worth its difficulty plus one: stages at 2, 1 and 0 give 3 + 2 + 1 = 6
    // spirits.
    for (const auto& [id, difficulty] : character.stages)
      if (mydb_pinsinfo_tbl[id]["子章节"] == request.subid()) spirits += difficulty + 1;
    const TableRow row = rewards[place - 1];
    if (spirits < row["所需灵气"]) return Refusal::notPossible;
    // The insertion is both the test and the record. It comes after the check of the spirits, so a
    // claim made too early isn't marked as had.
    if (!character.spiritRewards.insert({request.subid(), place}).second) return Refusal::alreadyHad;
    std::vector<Stack> things;
    for (const Cell entry : Split(row["奖励"], "|")) things.push_back({Split(entry, "-")[0], Split(entry, "-")[1]});
    reward(player, things);
    dungeons::Stages changed;
    add(changed, std::pair(request.subid(), place));
    player.reply(changed);
    return Refusal::none;
  }

 private:
  // Decides by the client's own rule, so that both agree.
  bool isOpen(int id, int difficulty) const {
    // The rule gives a list of conditions, and a single one that isn't met keeps the stage closed.
    const auto met = Instances{.nHard = character.stages}.getConditionOpenStage(id, difficulty, character.level);
    return std::ranges::all_of(met, std::identity());
  }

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

  void speak(const Speaker& speaker) {
    dungeons::SceneWords words;
    words.set_name(utf2asc(speaker.name));
    words.set_words(utf2asc(speaker.words));
    words.set_face(speaker.face);
    player.reply(words);
  }

  // Callers must have made sure that there is enough; sweep() does so by limiting the runs.
  void spendStamina(int cost) {
    character.stamina -= cost;
    tellStamina();
  }
  void tellStamina() {
    logic::HeroRecord changed;
    changed.set_nbodynum(character.stamina);
    player.alters(changed);
  }

  void tellWave(int wave, int waves) {
    dungeons::stPInsPlayerWaveNotice notice;
    notice.set_waveid(wave);
    notice.set_maxwave(waves);
    player.reply(notice);
  }

  void tellStaminaTimes() { tellRight(player, VIP_RIGHT::VR_SPTIME, today(staminaBought), staminaForSale); }

  // What the player has done today.
  enum Counted { elites, elitesBought, staminaBought };
  int& today(Counted what) { return doneToday(character, "stages")[what]; }

  // With 3 attempts from the VIP level, 2 bought and 4 used, 1 is left.
  int elitesLeft() { return eliteTimes() + today(elitesBought) - today(elites); }
  int eliteTimes() const { return mydb_vipconfig_tbl[character.vip]["英雄副本次数"]; }
  void tellEliteTimes() {
    tellRight(player, VIP_RIGHT::VR_HERO_TIME, today(elites), eliteTimes());
    tellRight(player, VIP_RIGHT::VR_HERO_BUYTIME, today(elitesBought), elitesForSale);
  }

  // Gives what one run of a stage brings.
  void settle(const TableRow& row, dungeons::Gains& gains) {
    gains.set_subindex(1);
    gains.set_gold(row["金币"].integer());
    gains.set_exp(exp_table_index(character.level, character.job)["剧情副本经验"].integer());
    gains.set_soul(row["魂魄"].integer());
    std::vector<Stack> things{{gold, gains.gold()}, {experience, gains.exp()}, {soul, gains.soul()}};
    for (const Cell entry : Split(row["奖励显示"], "|")) {
      const Pieces parts = Split(entry, "-");
      // Equipment drops in 15 percent of the runs, other things in 67; each entry is rolled for
      // separately.
      const int falls = mydb_item_equip_tbl.has(parts[0]) ? 15 : 67;  // in percent
      // The third part of an entry is the job it is meant for. Entries for other jobs are passed
      // over before the roll.
      if (parts[2] != character.job || randomNumber(1, 100) > falls) continue;
      auto& drop = *gains.add_items();
      drop.set_itemid(parts[0]);
      drop.set_itemcount(parts[1]);
      // What is shown in `gains` and what is given in `things` have to stay the same, so a drop
      // goes into both.
      things.push_back({parts[0], parts[1]});
    }
    reward(player, things);
  }

  Player& player;
  PracticeCharacter& character;
  // Works on the character's own stamina, so it must be declared after `character`. The daily
  // amount is what a newly made character starts with.
  Chances stamina{.left = character.stamina, .paid = character.grown["stamina"][0], .perDay = PracticeCharacter().stamina};
};

const Feature dungeon{[](Player& player) {
  const auto dungeons = std::make_shared<Dungeons>(player);
  eachDay(player, [=] {
    // Comes before the counts are told, so the new day's stamina reaches the client first.
    dungeons->rest();
    dungeons->tellTimes();
  });
  player.on<logic::ChallengeStage>([=](const auto& request) { return dungeons->challenge(request); });
  player.on<logic::BuyStamina>([=](const auto&) { return dungeons->buyStamina(); });
  player.on<logic::ClaimSpiritReward>([=](const auto& request) { return dungeons->claim(request); });
  player.on<dungeons::Sweep>([=](const auto& request) { return dungeons->sweep(request); });
  player.on<dungeons::BuyEliteChallenge>([=](const auto&) { return dungeons->buyElite(); });
}};

}  // namespace
