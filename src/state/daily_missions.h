// Everyday tasks. Each pays once a day, and boxes open for doing many of them.
#pragma once
#include <array>
#include <map>

#include "base/event.h"
#include "base/per_login.h"
#include "base/tables.h"

inline const Table mydb_dailyactivity_tbl{"dailyactivity"};
inline const Table mydb_dailyreward_tbl{"dailyreward"};  // the boxes, from 1

struct DailyMissions {
  std::array<int, 33> boxes{}, tasks{};  // 1 where claimed, by their ids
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

bool isOffered(const TableRow& task);  // at the hero's level

void send_msg_9_7(int task);  // claims its reward
void send_msg_9_35(int box);  // opens it
