// A wheel that the player can turn for the ingots that he has spent.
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
  bool known = false;        // whether the server has told the state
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
void send_msg_20_116();              // asks for the state
Sent send_msg_20_118();              // turns the wheel
