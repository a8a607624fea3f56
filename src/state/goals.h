// Goals with rewards: those of the week, levels of the hero that bring a weapon, and those for players who return after a long
// absence.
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
std::string_view goalRewards(const TableRow& goal, int job);  // items and counts: "701002-50|703004-2"

struct Goals {
  std::map<int, int> reached;  // progress, by goal; goals that the hero doesn't have are missing
  std::set<int> claimed;

  bool can(const TableRow& goal) const;
  bool waits(GoalKind) const;    // whether a reward can be claimed
  bool remains(GoalKind) const;  // whether a goal is left to reach or to claim
};
inline PerLogin<Goals> goals;
inline Event<> goalsChanged;

// The goal that stands for the welcome gift of players who were away for long. It is reached from the start.
inline constexpr int welcomeGift = 300;
// Whether this gift waits for the player. Some screens don't open by themselves until it is claimed.
inline PerLogin<bool> GOHOME_REWARD_STATUS;

void queryGoals();
Sent claimGoal(int id);
