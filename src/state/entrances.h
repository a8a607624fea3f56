// What takes the hero into dungeons and events, and what he can have of them without a fight.
#pragma once
#include <map>
#include <optional>

#include "base/per_login.h"

// Daily dungeons, as the server numbers them; the event table knows each under a kind of its own.
enum DayInsType { DTT_NEIGONG = 1, DTT_SOUL, DTT_EXP, DTT_WING, DTT_GEM, DTT_GOLD, DTT_COMPANY };
std::optional<DayInsType> Act_Day_Type(int kind);

struct SweepRecord {
  bool can = false;
  int left = 0;  // times today
};
inline PerLogin<std::map<int, SweepRecord>> sweeps;  // by DayInsType
std::optional<SweepRecord> getCanSweepData(int dailyKind);
constexpr int sweepVip = 226, sweepDay = 502;  // rows of the global table: from this VIP level and day of the server on
bool maySweep();
std::optional<SweepRecord> sweepOf(int kind);  // in the event table, which also knows the dungeon of long streaks

void send_msg_20_101(int dailyKind, bool sweep = false);  // enters it, or takes its rewards without a fight
void send_msg_20_32(bool sweep = false);  // the dungeon of long streaks
void send_msg_2_134(int type);            // an event of several servers
void send_msg_2_135(int type);            // out of it again
void send_msg_7_19(int from);             // a siege: 0 the royal city's, 1 between servers
void send_msg_stWMPEnter(int map, int optype);  // rooms of the demon hall: 0 into one, 1 back
void send_msg_31_32(int to);              // gates of the dragon ridge: 0 onto it, -1 to the blood road
void send_msg_31_33(int floor);           // of the secret realm: 2 the fourth, 3 the fifth
void send_msg_stQueryFlyMove(int gate);   // for a ticket
void send_msg_stQueryDDLEnter(int floor, bool leave);  // of the dream land, from 0
