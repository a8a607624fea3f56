// What the wheels and draws share.
#pragma once
#include "base/screen.h"
#include "screens/kit/reward_row.h"
#include "state/activities.h"

NodeRef UI_Activity_DragonTiger_Exchange();

// Runs while the server may still answer. Nobody pays twice until then, and a lost answer keeps nobody
// waiting for ever.
[[nodiscard]] inline Timer awaitAnswer() {
  return after(5, [] {});
}

// An activity's own values stand in its first entry.
inline TableRow valuesOf(int mainId) {
  const std::vector<TableRow>& entries = entriesOf(mainId);
  return entries.empty() ? TableRow() : entries[0];
}

// The item of a prize table's row: "701001:500".
inline Reward prizeOf(const TableRow& row) {
  const Pieces parts = Split(row["道具"], ":");
  return {parts[0], parts[1].number()};
}
