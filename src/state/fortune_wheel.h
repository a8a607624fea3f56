// The fortune wheel turns once for every pack that is bought.
#pragma once
#include "base/event.h"
#include "base/per_login.h"
#include "base/request_end.h"
#include "base/tables.h"
#include "state/wins.h"

inline const Table mydb_hongfulunpan_tbl{"hongfulunpan"};  // the prizes, then the packs on offer

struct FortuneWheel {
  int buytime = 0, rolltime = 0;  // packs that can be bought, turns left
  int itemindex = 1;              // the pack on offer, a row of hongfulunpan
  WinLog log;
};
inline PerLogin<FortuneWheel> fortuneWheel;
inline Event<> fortuneWheelChanged;
inline Event<int> fortuneWheelTurned;  // the place that was won, from 1
enum class WheelOperation { buy = 1, turn, refresh };
Sent send_msg_28_113(WheelOperation);  // the state answers
