// What the hero gains and spends, as it happens.
#pragma once
#include <cstdint>
#include <map>

#include "base/event.h"
#include "base/per_login.h"

// An item's row, or that of the item which stands for a resource, and how many more or, below 0, fewer of them he has.
inline Event<int, std::int64_t> itemCountChanged;
// Calls it for each item that has changed. Not for what the hero already owns when he enters the game: that is no gain.
inline void tellItemCounts(const std::map<int, std::int64_t>& changes) {
  for (const auto& [item, change] : changes)
    if (change != 0) itemCountChanged(item, change);
}
inline PerLogin<bool> bagTold;  // from then on what comes into it is new
inline Event<int> itemUsed;  // its row
