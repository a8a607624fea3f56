// The disordered realm, whose floors the hero clears one after the other during a season.
#pragma once
#include <string>

#include "base/event.h"
#include "base/per_login.h"
#include "base/request_end.h"
#include "base/tables.h"

inline const Table mydb_wuxumijing_tbl{"wuxumijing"}, mydb_mijingpaihang_tbl{"mijingpaihang"};  // floors; ranked rewards

struct RealmRecord {
  int fbFloor = 0;        // the highest floor that the hero has cleared this season
  bool isrepeat = false;  // he is repeating that floor
  bool inside = false;
  int wave = 0, waves = 0;
  int deaths = 0;     // the hero's, on this floor
  double endsAt = 0;  // run time; 0: not told

  int floor() const { return isrepeat ? fbFloor : fbFloor + 1; }  // the floor that he fights on, or would enter next
};
inline PerLogin<RealmRecord> realm;
inline Event<> realmChanged;

std::string clearTime(int seconds);  // 1:02:05, 00:02:05

void send_msg_19_32(bool repeat);  // enters the next floor, or repeats the last one
Sent claimRealmPrize();            // claims the reward for taking part
