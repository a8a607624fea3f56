/*
 * Keeps the progress of goals as the server tells it and works out from the table mubiao which
 * rewards can be claimed. The handler updates goals and the welcome gift's flag before it raises
 * goalsChanged. claimGoal just asks; the claim counts once the server tells it.
 */
#include "state/goals.h"

#include "base/classes.h"
#include "base/messages.h"
#include "proto/quests.pb.h"

namespace {

const OnRecord<quest::Goals> told{[](const quest::Goals& told) {
  for (const auto& goal : told.goals()) {
    goals->reached[goal.id()] = goal.reached();
    // Both directions are handled, so a goal that the server reopens can be claimed again.
    if (goal.claimed()) goals->claimed.insert(goal.id());
    else goals->claimed.erase(goal.id());
  }
  *GOHOME_REWARD_STATUS = goals->can(mydb_mubiao_tbl[welcomeGift]);
  goalsChanged();
}};

template <class Test>
bool any(GoalKind kind, Test test) {
  for (const TableRow goal : mydb_mubiao_tbl)
    if (goal["类型"] == static_cast<int>(kind) && test(goal)) return true;
  return false;
}

}  // namespace

std::string_view goalRewards(const TableRow& goal, int job) { return goal[columnOfClass("战士物品奖励", job)]; }

bool Goals::can(const TableRow& goal) const {
  const auto known = reached.find(goal.key());
  // With a target of 5, progress 5 can be claimed until the goal is in claimed; a goal without
  // told progress can't.
  return known != reached.end() && known->second >= goal["目标"] && !claimed.contains(goal.key());
}
bool Goals::waits(GoalKind kind) const {
  return any(kind, [this](const TableRow& goal) { return can(goal); });
}
bool Goals::remains(GoalKind kind) const {
  return any(kind, [this](const TableRow& goal) { return reached.contains(goal.key()) && !claimed.contains(goal.key()); });
}

void queryGoals() { send(quest::QueryGoals()); }
Sent claimGoal(int id) {
  quest::ClaimGoal claim;
  claim.set_id(id);
  return send(claim);
}
