/*
 * Arranges offline hunting with the server and works out its experience factor.
 */
#include "state/hang_up.h"

#include "base/classes.h"
#include "base/messages.h"
#include "base/tables.h"
#include "proto/idle.pb.h"

namespace {
const On<idle::HangUpSet> told{[](const idle::HangUpSet& told) { hangUpTold(told.begun()); }};
}  // namespace

Sent send_Msg_2_68() { return send(idle::HangUp()); }

double hangUpFactor(int vip, int job, double attack) {
  static const Table mydb_lixianguajixishu_tbl{"lixianguajixishu"};
  constexpr double whole = 10'000;
  int bonus = 0;
  // Needs rows in ascending order of attack: the first that reaches the hero's attack counts, or
  // the last if none does. A VIP bonus of 2,000 and a row's 5,000 give 1.2 * 1.5 = 1.8.
  for (const TableRow row : mydb_lixianguajixishu_tbl) {
    bonus = row["系数"];
    if (row[columnOfClass("战士攻击力", job)] >= attack) break;
  }
  return (mydb_vipconfig_tbl[vip]["离线挂机加成系数"] + whole) / whole * (bonus + whole) / whole;
}
