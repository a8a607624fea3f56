// The wishing tree grows with every prayer.
#pragma once
#include <vector>

#include "base/event.h"
#include "base/per_login.h"
#include "base/request_end.h"
#include "base/tables.h"
#include "state/wins.h"

struct WishingTree {
  int nTimes = 0;  // prayers left
  int nPoint = 0;  // growth
  int nLev = 0;    // from 1; 0: not told yet
};
struct Prayed {
  std::vector<WonItem> BaseItem, LuckyItem, LevelItem;
  bool bTen = false;
};
inline PerLogin<WishingTree> wishingTree;
inline Event<> wishingTreeChanged;
inline Event<Prayed> prayed;
void send_msg_2_181();          // asks for the state
Sent send_msg_2_182(bool ten);  // prays, once or ten times
