// The dungeon of long streaks: every kill has to follow the one before in time.
#pragma once
#include <cstdint>

#include "base/event.h"
#include "base/per_login.h"
#include "base/tables.h"
#include "state/entrances.h"

inline const Table mydb_lzinterval_tbl{"lzinterval"};  // how much time there is between two kills

struct StreakRun {
  bool inside = false;
  int num = 0;
  bool ended = false;  // he may still be there
  double readyAt = 0;  // of the run time: he can enter again
  SweepRecord sweep;
  bool isTold = false;  // in this login
  double cooldown() const;
};
inline PerLogin<StreakRun> streakRun;
inline Event<> streakChanged;
struct StreakEnd {
  int num = 0;
  int kind = 0;        // 0: he is still there
  int percentoff = 0;  // in ten-thousandths: so much more is gained
  std::int64_t souls() const;
};
inline Event<StreakEnd> streakEnds;

std::int64_t soulsFor(int streak);
void send_msg_9_9();    // how things stand there,
void send_msg_20_27();  // and with the entries of today
void send_msg_20_8();  // buys one more entry today
