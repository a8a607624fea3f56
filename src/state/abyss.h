// The endless abyss: each floor has a boss and a reward, which is better if the floor is cleared within a time limit.
#pragma once
#include <cstdint>
#include <string>

#include "base/event.h"
#include "base/per_login.h"
#include "base/tables.h"

inline const Table mydb_wujinshengyuan_tbl{"wujinshengyuan"};  // by floor

struct AbyssProgress {
  int cleared = 0;
  int prizeFloor = 0;              // up to this floor, the better rewards can't be won any more
  std::int64_t referenceTime = 0;  // when the time limits of the better rewards began, in seconds since 1970; 0: not told yet
};
inline PerLogin<AbyssProgress> abyss;
inline Event<> abyssChanged;
int abyssFloors();

// Reads a column that exists for each class: "普通奖励" stands for "普通奖励_战" if the hero is a warrior.
Cell abyssCell(int floor, std::string_view column);

struct AbyssFight {
  int floor = 0;            // 0: the hero isn't in the abyss
  std::int64_t damage = 0;  // the hero's, per second
  double endsAt = 0;        // run time
};
inline PerLogin<AbyssFight> abyssFight;
inline Event<> abyssFightChanged;
inline Event<int, bool> abyssFloorWon;  // the floor, and whether it was cleared in time for the better reward

void SendMsg_2_60(int floor);  // enters a floor
void SendMsg_2_63();           // asks for the progress
void SendMsg_2_64(int floor);  // claims the reward of a floor
