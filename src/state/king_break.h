// King's breakthrough: eight stages to climb, and a reward that is drawn anew with every attempt.
#pragma once
#include "base/event.h"
#include "base/per_login.h"
#include "base/request_end.h"
#include "base/tables.h"

inline const Table mydb_passthroughlist_tbl{"passthroughlist"}, mydb_passthrougevent_tbl{"passthrougevent"};

struct KingBreakRecord {
  int nTicktNum = 0;   // warrior hearts
  int nAwardTime = 0;  // claims left
  int nLevel = 0;      // the stage, from 1; 0: not told yet
  int nExp = 0;        // towards the next stage
  int nItemIndex = 0;  // the reward drawn, from 1; 0 none
  bool nCanGet = false;
  int nScore = 0;

  bool waits() const { return nTicktNum > 0 && nAwardTime > 0; }
};
inline PerLogin<KingBreakRecord> kingBreak;
inline Event<> kingBreakChanged;

enum class Tries { one = 1, ten };
struct KingBreakTry {
  int event = 0;  // row of passthrougevent
  bool succeeded = false;
  Tries kind = Tries::one;
};
inline Event<KingBreakTry> kingBreakTried;
void send_msg_2_199();       // asks for the state
Sent send_msg_2_200(Tries);  // makes an attempt, or ten
void send_msg_2_201();       // claims the reward; the hero begins at the first stage again
