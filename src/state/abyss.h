// The endless abyss: floor after floor, each with a boss and a reward that is better for the quick.
#pragma once
#include <cstdint>
#include <string>

#include "base/event.h"
#include "base/per_login.h"
#include "base/tables.h"

inline const Table mydb_wujinshengyuan_tbl{"wujinshengyuan"};  // by floor

struct AbyssProgress {
  int cleared = 0;
  int prizeFloor = 0;               // up to it, the better rewards are settled
  std::int64_t referenceTime = 0;   // from when their time limits run, in seconds since 1970; 0: not told yet
};
inline PerLogin<AbyssProgress> abyss;
inline Event<> abyssChanged;
int abyssFloors();

// The column of this name for the hero's class: "普通奖励" is "普通奖励_战" for a warrior.
Cell abyssCell(int floor, std::string_view column);

struct AbyssFight {
  int floor = 0;  // 0: he is on none
  std::int64_t damage = 0;  // each second
  double endsAt = 0;        // of the run time
};
inline PerLogin<AbyssFight> abyssFight;
inline Event<> abyssFightChanged;
inline Event<int, bool> abyssFloorWon;  // and whether in time for the better reward

void SendMsg_2_60(int floor);  // challenges it
void SendMsg_2_63();           // asks for the progress
void SendMsg_2_64(int floor);  // claims its reward
