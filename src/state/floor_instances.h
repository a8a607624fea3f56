// Instances that the hero climbs floor by floor.
#pragma once
#include <map>

#include "base/event.h"
#include "base/per_login.h"
#include "base/tables.h"

inline const Table mydb_bossjindi_tbl{"bossjindi"};  // floors of the boss forbidden area

enum InsSpeType { IST_SKY = 6, IST_BOSSFORBID = 12 };  // the tower, the boss forbidden area

struct FloorProgress {
  int nNowFloors = 0;  // cleared
  int nTotalFloors = 0;
};
inline PerLogin<std::map<int, FloorProgress>> FBClassData;  // by kind
inline Event<> floorsChanged;

void send_msg_20_3(int kind);  // enters the next floor
void send_msg_20_31();         // goes on to it from the one that he has cleared
