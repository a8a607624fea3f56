// A wheel that turns for the ingots that were spent.
#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "base/event.h"
#include "base/per_login.h"
#include "base/request_end.h"
#include "base/tables.h"

inline const Table mydb_costtreasure_tbl{"costtreasure"};  // its prizes

struct SpendWheel {
  bool known = false;        // the server has told
  std::int64_t nCostYB = 0;  // ingots spent
  int nTimes = 0;            // how often it has turned
  struct Win {
    int item = 0;
    std::int64_t time = 0;
    std::string name;  // as shown
  };
  std::vector<Win> log;
};
inline PerLogin<SpendWheel> spendWheel;
inline Event<> spendWheelChanged;
inline Event<int> spendWheelTurned;  // the item won, 0: refused
void send_msg_20_116();              // how often can it turn?
Sent send_msg_20_118();              // turns it
