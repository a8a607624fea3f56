// The elite bounty, a draw that costs elite tokens.
#pragma once
#include "base/event.h"
#include "base/per_login.h"
#include "base/request_end.h"
#include "base/tables.h"

inline const Table mydb_jingyinggold_tbl{"jingyinggold"};  // the prizes

struct EliteBounty {
  int curTokenNum = 0, dayDrawTimes = 0;
};
inline PerLogin<EliteBounty> eliteBounty;
inline Event<> eliteBountyChanged;
inline Event<int> eliteDrawn;  // the prize's row; 0: none
Sent send_msg_28_136();        // draws
