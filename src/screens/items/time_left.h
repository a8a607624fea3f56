// Returns a text with the time until an item of the hero expires.
#pragma once
#include "base/server_clock.h"
#include "base/text.h"
#include "state/items.h"

inline std::string timeLeftOf(const ItemRecord& item) {
  const double left = static_cast<double>(item.dwLuaData[1]) - server.clock();
  return left > 0 ? markup(20, COLOR_RICH::Green, "剩余时间:" + formatTime(left)) : markup(20, COLOR_RICH::Red, "该物品已失效");
}
