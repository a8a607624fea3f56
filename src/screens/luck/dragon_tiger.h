// Shared by the draws of dragon and tiger and the hierarch's treasure.
#pragma once
#include "base/screen.h"
#include "screens/kit/lone_activity.h"
#include "screens/kit/reward_row.h"

NodeRef UI_Activity_DragonTiger_Exchange();

// Returns the item of a row in a prize table, which writes it as "701001:500".
inline Reward prizeOf(const TableRow& row) {
  const Pieces parts = Split(row["道具"], ":");
  return {parts[0], parts[1].number()};
}
