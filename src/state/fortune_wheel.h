// The fortune wheel. Each pack that the player buys gives him a turn.
#pragma once
#include "base/event.h"
#include "base/per_login.h"
#include "base/request_end.h"
#include "base/tables.h"
#include "state/wins.h"

inline const Table mydb_hongfulunpan_tbl{"hongfulunpan"};  // the prizes, then the packs for sale

struct FortuneWheel {
  int buytime = 0, rolltime = 0;  // packs that can still be bought, turns left
  int itemindex = 1;              // the pack on offer, a row of hongfulunpan
  WinLog log;
};
inline PerLogin<FortuneWheel> fortuneWheel;
inline Event<> fortuneWheelChanged;
inline Event<int> fortuneWheelTurned;  // the prize that was won, counted from 1
enum class WheelOperation { buy = 1, turn, refresh };
Sent send_msg_28_113(WheelOperation);
