// The dungeons that the hero can enter each day: the progress of a run, and the reward that waits after it.
#pragma once
#include <cstdint>
#include <string_view>
#include <vector>

#include "base/event.h"
#include "base/per_login.h"
#include "base/request_end.h"
#include "base/tables.h"
#include "state/entrances.h"

// The rewards of each wave.
inline const Table mydb_dayins_tbl{"dayins"};
inline const TableIndex dayins_tbl_index{mydb_dayins_tbl, {"奖励类型", "波数"}};

struct DailyRun {
  int dailyKind = 0;             // DayInsType; 0: the hero is in none
  int prizetype = 0;             // the item that the dungeon pays
  int nowwave = 0, maxwave = 0;  // counted from 0
  std::int64_t prizeungot = 0;   // gained so far
  int killed = 0, total = 0;     // monsters
  std::vector<int> monsters;     // rows of the monsters that are there now
  double endsAt = 0;             // run time
  bool won = false;
  double lefttime() const;
};
inline PerLogin<DailyRun> dailyRun;  // the present run, or the last one
inline Event<> dailyRunChanged;
inline Event<> dailyRunWon;
std::string_view goldGrade(std::int64_t earned);  // the grade of a run in the gold dungeon

enum Claim { single, twice, thrice };
struct DailyReward {
  int instype = 0, valuetype = 0;  // DayInsType, and its item
  std::int64_t value = 0;          // amount of a single claim
  std::int64_t yb = 0, gold = 0;   // prices of the triple claim (ingots) and the double one (gold), before reductions
  int percentoff = 0;              // in ten-thousandths: raises the reward and lowers the prices
  double discount = 0;             // what is left of the price in ingots, in tenths; 0: no discount

  std::int64_t amount(Claim) const;
  std::int64_t goldPrice() const;
  std::int64_t ingotPrice() const;
};
inline Event<DailyReward> dailyRewardWaits;
inline Event<> dailyRewardClaimed;
Sent send_msg_20_106(int instype, Claim);  // claims the reward of the last run
