// Events for every gain and loss of items and resources.
#pragma once
#include <cstdint>
#include <map>

#include "base/event.h"
#include "base/per_login.h"

// The item's row, and the change of its count: below 0 for a loss. A resource has the row of the item that stands for it.
inline Event<int, std::int64_t> itemCountChanged;
// Raises the event for each item that has changed. Not for what the hero already owns when he enters the game: that is no gain.
inline void tellItemCounts(const std::map<int, std::int64_t>& changes) {
  for (const auto& [item, change] : changes)
    if (change != 0) itemCountChanged(item, change);
}
inline PerLogin<bool> bagTold;  // whether the server has told what is in the bag; whatever comes later is new
inline Event<int> itemUsed;     // the item's row
