// Daily missions of the practice world. Monsters count; other tasks stand at what a morning of playing
// leaves.
#include "state/daily_missions.h"

#include "practice/belongings.h"
#include "practice/player.h"
#include "proto/quests.pb.h"
#include "screens/kit/reward_row.h"

namespace {

constexpr int huntTask = 1;

class Missions {
 public:
  explicit Missions(Player& player) : player(player) { tell(); }

  void countKill() {
    ++done[huntTask];
    tell();
  }

  void claimTask(int id) {
    const TableRow task = mydb_dailyactivity_tbl[id];
    if (!task || done[id] < task["活动目标数目|dwDoneVal"] || tasks & bit(id)) return;
    tasks |= bit(id);
    ++claimed;
    reward(player, {{701003, exp_table_index(player.character.level,
                                             player.character.job)["每日任务经验奖励|DailyExp"]}});
    tell();
  }

  void claimBox(int id) {
    const TableRow box = mydb_dailyreward_tbl[id];
    if (!box || claimed < box["活跃度|dwVal"] || boxes & bit(id)) return;
    boxes |= bit(id);
    std::vector<Stack> things;
    for (const Reward& item : readRewards(box["活跃度奖励|chRewards"]))
      things.push_back({item.itemId, static_cast<int>(item.count.value_or(1))});
    reward(player, things);
    tell();
  }

 private:
  static std::uint32_t bit(int id) { return 1u << (id - 1); }

  void tell() {
    quest::DailyMissions all;
    all.set_boxes(boxes);
    all.set_tasks(tasks);
    for (const auto& [id, times] : done) {
      auto& task = *all.add_progress();
      task.set_nid(id);
      task.set_ncomnums(times);
    }
    player.reply(all);
  }

  Player& player;
  std::uint32_t boxes = 0, tasks = bit(5) | bit(10);
  int claimed = 2;
  std::map<int, int> done{{huntTask, 22}, {3, 2}, {4, 1}, {5, 1}, {7, 5}, {8, 1}, {10, 1}, {12, 1}};
};

const Feature missions{[](Player& player) {
  const auto missions = std::make_shared<Missions>(player);
  player.listen(player.slays, [missions](int) { missions->countKill(); });
  player.on<quest::ClaimDailyTask>([missions](const auto& claim) { missions->claimTask(claim.nid()); });
  player.on<quest::ClaimDailyBox>([missions](const auto& claim) { missions->claimBox(claim.box()); });
}};

}  // namespace
