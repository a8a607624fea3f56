// Goals that heroes reach at their own pace, each with a reward: those of the week, the weapons of a career, and the
// days after a long absence.
#pragma once
#include <map>
#include <set>
#include <string_view>

#include "base/event.h"
#include "base/per_login.h"
#include "base/request_end.h"
#include "base/tables.h"

enum class GoalKind { ofWeek = 1, weapon = 2, comeback = 3 };

inline const Table mydb_mubiao_tbl{"mubiao"};
std::string_view goalRewards(const TableRow& goal, int job);  // "701002-50|703004-2"

struct Goals {
  std::map<int, int> reached;  // how far he is, by goal; only those that he has
  std::set<int> claimed;

  bool can(const TableRow& goal) const;
  bool waits(GoalKind) const;   // a reward does
  bool remains(GoalKind) const;  // something is left to reach or to claim
};
inline PerLogin<Goals> goals;
inline Event<> goalsChanged;

// He has been away for long, and the gift that welcomes him waits. Screens don't open by themselves before that.
inline constexpr int welcomeGift = 300;  // a goal that is reached at once
inline PerLogin<bool> GOHOME_REWARD_STATUS;

void queryGoals();
Sent claimGoal(int id);
