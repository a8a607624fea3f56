// Rows that the server names. Which of them a table lacks, the log says once.
#pragma once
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
