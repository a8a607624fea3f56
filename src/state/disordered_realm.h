// The disordered realm: floors that the hero clears one after the other in a season.
#pragma once
#include <string>

#include "base/event.h"
#include "base/per_login.h"
#include "base/request_end.h"
#include "base/tables.h"

inline const Table mydb_wuxumijing_tbl{"wuxumijing"}, mydb_mijingpaihang_tbl{"mijingpaihang"};  // floors; ranked rewards

struct RealmRecord {
  int fbFloor = 0;        // the highest floor that he has cleared this season
  bool isrepeat = false;  // he is on that floor once more
  bool inside = false;
  int wave = 0, waves = 0;
  int deaths = 0;  // on this floor
  double endsAt = 0;  // in run time; 0: not told

  int floor() const { return isrepeat ? fbFloor : fbFloor + 1; }  // that he fights on, or would
};
inline PerLogin<RealmRecord> realm;
inline Event<> realmChanged;

std::string clearTime(int seconds);  // 1:02:05, 00:02:05

void send_msg_19_32(bool repeat);  // enters the next floor, or the last one again
Sent claimRealmPrize();            // for taking part
