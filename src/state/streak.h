// The dungeon of long streaks: each kill has to follow the last one within a time limit.
#pragma once
#include <cstdint>

#include "base/event.h"
#include "base/per_login.h"
#include "base/tables.h"
#include "state/entrances.h"

inline const Table mydb_lzinterval_tbl{"lzinterval"};  // the time limits, by the length of the streak

struct StreakRun {
  bool inside = false;
  int num = 0;
  bool ended = false;  // the streak is broken; the hero may still be there
  double readyAt = 0;  // run time from which the hero can enter again
  SweepRecord sweep;
  bool isTold = false;  // the server has told the state in this login
  double cooldown() const;
};
inline PerLogin<StreakRun> streakRun;
inline Event<> streakChanged;
struct StreakEnd {
  int num = 0;
  int kind = 0;        // 0: the hero is still there
  int percentoff = 0;  // the bonus on the gain, in ten-thousandths
  std::int64_t souls() const;
};
inline Event<StreakEnd> streakEnds;

std::int64_t soulsFor(int streak);
void send_msg_9_9();    // asks for the state of the dungeon
void send_msg_20_27();  // asks for today's entries
void send_msg_20_8();   // buys one more entry today
