// The demon hall: a gate that opens at fixed hours leads to four halls, and behind each hall lies a room with a boss. Also the
// soul beasts, which have a map of their own.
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
  int mapgateid = 0;                   // the gate to the hall; 0: closed
  std::map<int, std::string> killers;  // who has slain each boss
  int energyToday = 0;                 // god-weapon energy gained today
};
inline PerLogin<DemonHall> PandaemoniumInfo;
inline Event<> demonHallChanged;
void send_msg_21_26();  // asks for the state

struct SoulBeastStay {
  std::int64_t since = 0;  // server time
  int ingots = 0;          // the price that was paid
};
inline PerLogin<SoulBeastStay> soulBeastStay;

std::string demonHallRules();
