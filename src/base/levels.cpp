/*
 * Turns a level into its reincarnation count and shown level through the experience table; a level
 * without a row is shown unchanged.
 */
#include "base/levels.h"

#include "base/tables.h"

ShownLevel Reincarnations::getShowLv(int level) const {
  constexpr int anyClass = 0;  // levels are the same for all classes
  const TableRow row = exp_table_index(level, anyClass);
  if (!row) return {std::to_string(level), 0, level};
  const int count = row["境界|nRealmLevel"], shown = row["显示等级|DisplaynLevel"];
  return {(count > 0 ? std::to_string(count) + "转" : "") + std::to_string(shown), count, shown};
}
