// Break-sky: stages with a boss each, which the hero enters for tickets.
#pragma once
#include <map>

#include "base/event.h"
#include "base/per_login.h"
#include "base/tables.h"

inline const Table mydb_chuangtianguan_tbl{"chuangtianguan"};
// The stage whose ticket costs recharge badges. Its first prize is certain. For the first prize of the other stages, the table
// has the chance to get it in place of a count.
constexpr int breakSkyForBadges = 5;
TableRow bossOfBreakSky(const TableRow& stage);  // a row of the table of bosses; empty: none is known

struct BreakSky {
  int stage = 0;  // the stage in which the hero is; 0: none
  bool won = false;
  std::map<int, int> times;
};
inline PerLogin<BreakSky> breakSky;
inline Event<> breakSkyChanged;

inline int g_getBreakSkyIndex() { return breakSky->stage; }
int g_GetCTGBossFBTimes(int stage);
void send_msg_2_143();           // asks for the state
void send_msg_2_139(int stage);  // enters a stage, for tickets
