/*
 * Stores the server's reports on daily tasks and boxes, and answers from them and the tables what
 * is offered, complete and claimable. Claims only send a request; the marks change with the next
 * report.
 */
#include "state/daily_missions.h"

#include <algorithm>

#include "base/messages.h"
#include "base/text.h"
#include "proto/quests.pb.h"
#include "world/roles.h"

static const On<quest::DailyMissions> told{[](const quest::DailyMissions& told) {
  // A full report starts from nothing, while a partial one keeps whatever it doesn't mention,
  // including the progress of other tasks.
  if (!told.onlychanged()) *dailyMissions = {};
  if (told.has_boxes()) dailyMissions->boxes = g_GetBin(told.boxes());
  if (told.has_tasks()) dailyMissions->tasks = g_GetBin(told.tasks());
  for (const auto& task : told.progress()) dailyMissions->progress[task.nid()] = task.ncomnums();
  dailyMissionsChanged();
}};

int DailyMissions::claimedTasks() const { return static_cast<int>(std::ranges::count(tasks, 1)); }

int DailyMissions::timesDone(int task) const {
  const auto done = progress.find(task);
  return done == progress.end() ? 0 : done->second;
}

bool DailyMissions::isComplete(int task) const {
  return timesDone(task) >= mydb_dailyactivity_tbl[task]["活动目标数目|dwDoneVal"];
}

bool DailyMissions::isReached(int box) const { return claimedTasks() >= mydb_dailyreward_tbl[box]["活跃度|dwVal"]; }

bool DailyMissions::canClaimTask(int task) const {
  // isOffered comes first because it rejects ids outside 1 to 32, which keeps the index within
  // tasks.
  return isOffered(mydb_dailyactivity_tbl[task]) && isComplete(task) && !tasks[task];
}

// The messages have no room for other tasks.
static bool exists(const TableRow& task) { return task.key() > 0 && task.key() <= 32; }

bool isOffered(const TableRow& task) { return exists(task) && PlayerPool.getHero()->dwLevel >= task["活动开启等级|dwLevel"]; }
std::optional<int> levelOfNextTask() {
  std::optional<int> next;
  // Looks for the lowest level among tasks not yet offered: 40 and then 35 gives 35.
  for (const TableRow task : mydb_dailyactivity_tbl)
    if (const int level = task["活动开启等级|dwLevel"]; exists(task) && !isOffered(task))
      next = std::min(level, next.value_or(level));
  return next;
}

void send_msg_9_7(int task) {
  quest::ClaimDailyTask claim;
  claim.set_nid(task);
  send(claim);
}
void send_msg_9_35(int box) {
  quest::ClaimDailyBox claim;
  claim.set_box(box);
  send(claim);
}
