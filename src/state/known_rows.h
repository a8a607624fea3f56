// Whether a table has a row that the server has named. Each missing row is logged once.
#pragma once
#include <algorithm>
#include <set>
#include <string_view>
#include <utility>

#include "base/tables.h"
#include "engine/log.h"

inline bool knowsRow(const Table& table, std::string_view name, std::int64_t key) {
  static std::set<std::pair<std::string_view, std::int64_t>> missed;
  const bool known = table.has(key);
  if (!known && missed.emplace(name, key).second) debugLog("the table ", name, " lacks the row ", key);
  return known;
}

// A server may know more levels than the client's table. Returns the highest one in the table for a level beyond it. `row`
// returns the row of a level, from 1 on. Features of state/growing.h do this by themselves.
template <class RowOf>
int knownLevel(std::string_view table, int level, RowOf row) {
  if (level <= 0 || row(level)) return std::max(level, 0);
  int top = 1;  // even if the table has none
  while (top < level && row(top + 1)) ++top;
  static std::set<std::pair<std::string_view, int>> missed;
  if (missed.emplace(table, level).second) debugLog("the table ", table, " lacks level ", level);
  return top;
}
