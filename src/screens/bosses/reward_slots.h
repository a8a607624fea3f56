// How these screens show what a boss leaves: in slots that their layouts call "reward1", "reward2" and so on.
#pragma once
#include "screens/kit/reward_row.h"

inline std::vector<int> rewardSlots(int count) {
  std::vector<int> slots;
  for (int i = 1; i <= count; ++i) slots.push_back(nth("reward", i));
  return slots;
}
