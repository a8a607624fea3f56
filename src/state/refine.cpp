/*
 * Keeps the refine level of each position as the server tells it, and reads limits, attributes and
 * costs from the refine table. Levels are stored before refined is raised, so its listeners
 * already find the new ones.
 */
#include "state/refine.h"

#include "base/messages.h"
#include "base/screen_stack.h"
#include "base/tables.h"
#include "proto/equipment.pb.h"
#include "state/known_rows.h"

namespace {

constexpr int stoneColumn = 5;  // has no header in an operator's table

const TableIndex refineSteps{mydb_refine_tbl, {"部位|Pos", "等级|Lev"}};

const On<equipment::RefineLevels> told{[](const equipment::RefineLevels& told) {
  // Positions that the answer doesn't name keep their levels.
  for (const auto& [position, level] : told.levels()) {
    const auto step = [at = position](int reached) { return refineSteps(at, reached); };
    RefineInfo->levels[position] = step(1) ? knownLevel("refine", level, step) : level;  // the table may leave a position out
  }
  PushMsg(told.errorcode());
  refined(told.errorcode());
}};

}  // namespace

int Refining::getRefineInfo(int position) const {
  const auto known = levels.find(position);
  return known == levels.end() ? 0 : known->second;
}

// Counts up from level 1 to the first missing row: with rows for 1, 2 and 4 the result is 2, and
// without a row for 1 it is 0.
int Refining::getRefineMax(int position) {
  int most = 0;
  while (refineSteps(position, most + 1)) ++most;
  return most;
}

Attributes Refining::getRefineAttrs(int position, int level) { return getAttrsByStr(refineSteps(position, level)["属性"]); }

Refining::Cost Refining::costOf(int position, int level) {
  const TableRow row = refineSteps(position, level);
  // The table's first row is read only if the step exists, which also proves that the table isn't
  // empty.
  const TableRow first = row ? *mydb_refine_tbl.begin() : row;  // the first row names the stone for all
  return {row["数目|Num"], first[stoneColumn], row["金币|CostGold"].integer()};
}

Sent SendMsg_3_40(int position) {
  equipment::Refine refine;
  refine.set_position(position);
  return send(refine);
}
