// A draw for elite tokens.
#pragma once
#include "base/event.h"
#include "base/per_login.h"
#include "base/tables.h"

inline const Table mydb_jingyinggold_tbl{"jingyinggold"};  // its prizes

struct EliteBounty {
  int curTokenNum = -1, dayDrawTimes = -1;  // -1: not told yet
};
inline PerLogin<EliteBounty> eliteBounty;
inline Event<> eliteBountyChanged;
inline Event<int> eliteDrawn;  // the prize's row, 0 none
void send_msg_28_136();        // draws
