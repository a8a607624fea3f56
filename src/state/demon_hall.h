// The demon hall: four halls behind a gate that opens at set hours, with a boss in a room behind each. And the soul
// beasts, who have a map of their own.
#pragma once
#include <array>
#include <cstdint>
#include <map>
#include <string>

#include "base/event.h"
#include "base/per_login.h"
#include "base/tables.h"

inline const Table mydb_mapgate_tbl{"mapgate"};
inline constexpr std::array<int, 4> demonBosses{210001, 210002, 210003, 210004};

struct DemonHall {
  bool isOpen = false;
  int mapgateid = 0;                        // the way in, 0 none
  std::map<int, std::string> killers;       // by boss
  int energyToday = 0;                      // of god weapons
};
inline PerLogin<DemonHall> PandaemoniumInfo;
inline Event<> demonHallChanged;
void send_msg_21_26();  // how does it stand?

struct SoulBeastStay {
  std::int64_t since = 0;  // server time
  int ingots = 0;          // that it has cost
};
inline PerLogin<SoulBeastStay> soulBeastStay;

std::string demonHallRules();
