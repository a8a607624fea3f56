// Break-sky: stages with a boss each, for tickets. The hero's stage, and how often he has fought for each.
#pragma once
#include <map>

#include "base/event.h"
#include "base/per_login.h"
#include "base/tables.h"

inline const Table mydb_chuangtianguan_tbl{"chuangtianguan"};
constexpr int breakSkyForBadges = 5;  // the stage whose ticket costs recharge badges. The other ones have a chance where it has a count

struct BreakSky {
  int stage = 0;  // that he is in, 0 none
  bool won = false;
  std::map<int, int> times;
};
inline PerLogin<BreakSky> breakSky;
inline Event<> breakSkyChanged;

inline int g_getBreakSkyIndex() { return breakSky->stage; }
int g_GetCTGBossFBTimes(int stage);
void send_msg_2_143();           // how often has he fought?
void send_msg_2_139(int stage);  // enters, for tickets
