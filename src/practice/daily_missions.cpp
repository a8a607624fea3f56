// Daily missions of the practice world. On the first day, a veteran has already done some of them.
#include "state/daily_missions.h"

#include <algorithm>

#include "practice/battle_pass.h"
#include "practice/belongings.h"
#include "practice/daily_tasks.h"
#include "practice/deeds.h"
#include "practice/money.h"
#include "practice/player.h"
#include "practice/reward_lists.h"
#include "practice/today.h"
#include "proto/quests.pb.h"

namespace {

constexpr int huntTask = 1;
// Pairs of a task and how often it has been done.
constexpr std::pair<int, int> othersDone[] = {{3, 2}, {4, 1}, {5, 1}, {7, 5}, {8, 1}, {10, 1}, {12, 1}};

class Missions {
 public:
  explicit Missions(Player& player) : player(player) {
    // The flag is set for newcomers too, so this start is decided once for each character. Key 1
    // of the same map holds the number of tasks ever claimed, see dailyTasksEverDone().
    if (std::exchange(player.character.grown["daily missions"][0], 1) || !player.character.veteran) return;
    // insert() leaves progress that is already there as it is, whereas the hunt is set to 22 in
    // any case.
    done().insert(std::begin(othersDone), std::end(othersDone));
    done()[huntTask] = 22;
    for (const int task : {5, 10}) claimed()[task] = 1;
  }

  // Several tasks may have the same kind, so the whole table is searched and each match advances.
  // Progress stops at the goal: with a goal of 10, the eleventh time leaves it at 10.
  void count(DailyTask kind) {
    for (const TableRow task : mydb_dailyactivity_tbl) {
      if (task["活动类型|dwType"] != static_cast<int>(kind)) continue;
      int& times = done()[task.key()];
      times = std::min<int>(times + 1, task["活动目标数目|dwDoneVal"]);
    }
    tell();
  }
  void countKill(int monster) {
    constexpr int elite = 2;
    count(DailyTask::monsters);
    // An elite counts twice, as a monster and as an elite.
    if (mydb_monster_tbl[monster]["Type"] == elite) count(DailyTask::elites);
  }

  Refusal claimTask(int id) {
    const TableRow task = mydb_dailyactivity_tbl[id];
    if (!task || done()[id] < task["活动目标数目|dwDoneVal"]) return Refusal::notPossible;
    // Marks the task before anything is given, so a repeated claim ends here without a second
    // reward.
    if (std::exchange(claimed()[id], 1)) return Refusal::alreadyHad;
    ++dailyTasksEverDone(player.character);
    doesDeed(player.character, "每日任务");
    reward(player, {{experience, exp_table_index(player.character.level, player.character.job)["每日任务经验奖励|DailyExp"]}});
    earnPassPoints(player, task["战令点"]);
    tell();
    return Refusal::none;
  }

  // A box opens by the number of tasks claimed today, not of those merely completed. A veteran's
  // first day starts with two claimed, tasks 5 and 10. Opening a box doesn't use them up, so they
  // count for the other boxes too.
  Refusal claimBox(int id) {
    const TableRow box = mydb_dailyreward_tbl[id];
    const auto isTask = [](const auto& entry) { return entry.first > 0 && entry.second; };
    const auto tasks = static_cast<int>(std::ranges::count_if(claimed(), isTask));
    if (!box || tasks < box["活跃度|dwVal"]) return Refusal::notPossible;
    if (std::exchange(boxes()[id], 1)) return Refusal::alreadyHad;
    reward(player, stacksOf(box["活跃度奖励|chRewards"]));
    tell();
    return Refusal::none;
  }

  void tell() {
    quest::DailyMissions all;
    all.set_boxes(bitsOf(boxes()));
    all.set_tasks(bitsOf(claimed()));
    for (const auto& [id, times] : done()) {
      if (id < 1) continue;
      auto& task = *all.add_progress();
      task.set_nid(id);
      task.set_ncomnums(times);
    }
    player.reply(all);
  }

 private:
  // What has been claimed today, by task and by box, and how far each task is.
  std::map<int, int>& claimed() { return doneToday(player.character, "daily rewards"); }
  std::map<int, int>& boxes() { return doneToday(player.character, "daily boxes"); }
  std::map<int, int>& done() { return doneToday(player.character, "daily tasks"); }
  // Packs the ids into one number, with id n as bit n - 1. Tasks 5 and 10 give 16 + 512 = 528. Ids
  // have to lie between 1 and 32 to fit.
  static std::uint32_t bitsOf(const std::map<int, int>& had) {
    std::uint32_t bits = 0;
    for (const auto& [id, times] : had)
      if (id > 0 && times) bits |= 1u << (id - 1);
    return bits;
  }

  Player& player;
};

// Progress comes from two sources: kills reach countKill() directly, and everything else arrives
// through the doesTask event.
const Feature missions{[](Player& player) {
  const auto missions = std::make_shared<Missions>(player);
  eachDay(player, [missions] { missions->tell(); });
  player.listen(player.slays, [missions](int monster) { missions->countKill(monster); });
  player.listen(doesTask, [missions](DailyTask kind) { missions->count(kind); });
  player.on<quest::ClaimDailyTask>([missions](const auto& claim) { return missions->claimTask(claim.nid()); });
  player.on<quest::ClaimDailyBox>([missions](const auto& claim) { return missions->claimBox(claim.box()); });
}};

}  // namespace
