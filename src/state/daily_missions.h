// Daily tasks. Each pays once a day, and boxes reward doing many of them.
#pragma once
#include <array>
#include <map>
#include <optional>

#include "base/event.h"
#include "base/per_login.h"
#include "base/tables.h"

inline const Table mydb_dailyactivity_tbl{"dailyactivity"};
inline const Table mydb_dailyreward_tbl{"dailyreward"};  // the boxes, from 1

struct DailyMissions {
  std::array<int, 33> boxes{}, tasks{};  // by id; 1: the reward has been claimed
  std::map<int, int> progress;           // how often each task was done

  int claimedTasks() const;
  int timesDone(int task) const;
  bool isComplete(int task) const;
  bool isReached(int box) const;
  bool canClaimTask(int task) const;
  bool canClaimBox(int box) const { return isReached(box) && !boxes[box]; }
};
inline PerLogin<DailyMissions> dailyMissions;
inline Event<> dailyMissionsChanged;

bool isOffered(const TableRow& task);  // whether the hero's level is high enough
std::optional<int> levelOfNextTask();  // the hero's level that brings more tasks; empty: he has them all

void send_msg_9_7(int task);  // claims a task's reward
void send_msg_9_35(int box);  // opens a box
