// Refine levels of the treasures' positions. They stay when another piece is worn there.
#pragma once
#include <map>

#include "base/event.h"
#include "base/per_login.h"
#include "base/request_end.h"
#include "state/attributes.h"

struct Refining {
  std::map<int, int> levels;
  int getRefineInfo(int position) const;  // 0 before the first step
  static int getRefineMax(int position);
  static Attributes getRefineAttrs(int position, int level);

  struct Cost {
    int stones = 0, stone = 0;  // their number, and the item
    std::int64_t gold = 0;
  };
  static Cost costOf(int position, int level);  // of reaching this level
};
inline PerLogin<Refining> RefineInfo;
inline Event<int> refined;  // 0, or the reason of a refusal: a row of the system-message table

Sent SendMsg_3_40(int position);  // raises the position by a level
