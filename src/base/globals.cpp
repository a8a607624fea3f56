/*
 * Reads global settings from the table quanju by their row numbers, either the value or the
 * describing text, and reports a missing row only once.
 */
#include "base/globals.h"

#include <set>

#include "base/tables.h"
#include "engine/log.h"

namespace {

TableRow rowOf(Global global) {
  static std::set<Global> missed;
  const TableRow row = mydb_quanju_tbl[static_cast<int>(global)];
  if (!row && missed.insert(global).second) reportProblem("table quanju has no row ", static_cast<int>(global));
  return row;
}

}  // namespace

Cell globalValue(Global global) { return rowOf(global)["值(必填)|value"]; }
Cell globalText(Global global) { return rowOf(global)["说明|des"]; }
