// Requests that take the hero into dungeons and events, and sweeps, which give their rewards without a fight.
#pragma once
#include <map>
#include <optional>

#include "base/per_login.h"

// Daily dungeons, as the server numbers them. The event table uses other numbers; Act_Day_Type() converts.
enum DayInsType { DTT_NEIGONG = 1, DTT_SOUL, DTT_EXP, DTT_WING, DTT_GEM, DTT_GOLD, DTT_COMPANY };
std::optional<DayInsType> Act_Day_Type(int kind);

struct SweepRecord {
  bool can = false;
  int left = 0;  // sweeps left today
};
inline PerLogin<std::map<int, SweepRecord>> sweeps;  // by DayInsType
std::optional<SweepRecord> getCanSweepData(int dailyKind);
bool maySweep();
std::optional<SweepRecord> sweepOf(int kind);  // by the event table's number, which also includes the streak dungeon

void send_msg_20_101(int dailyKind, bool sweep = false);  // enters or sweeps a daily dungeon
void send_msg_20_32(bool sweep = false);                  // enters or sweeps the streak dungeon
void send_msg_2_134(int type);                            // enters an event of several servers
void send_msg_2_135(int type);                            // leaves it
void send_msg_7_19(int from);                             // enters a siege: 0 the royal city's, 1 the one between servers
void send_msg_stWMPEnter(int map, int optype);            // rooms of the demon hall: 0 enters one, 1 leaves it
void send_msg_31_32(int to);                              // gates of the dragon ridge: 0 to the ridge, -1 to the blood road
void send_msg_31_33(int floor);                           // enters the secret realm: 2 its fourth floor, 3 its fifth
void send_msg_stQueryFlyMove(int gate);                   // passes a gate that costs a ticket
void send_msg_stQueryDDLEnter(int floor, bool leave);     // enters or leaves a floor of the dream land, counted from 0
