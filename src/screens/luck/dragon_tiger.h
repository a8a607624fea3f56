// The draws of dragon and tiger, and of the hierarch's treasure.
#pragma once
#include "base/screen.h"
#include "screens/kit/lone_activity.h"
#include "screens/kit/reward_row.h"

NodeRef UI_Activity_DragonTiger_Exchange();

// The item of a prize table's row: "701001:500".
inline Reward prizeOf(const TableRow& row) {
  const Pieces parts = Split(row["道具"], ":");
  return {parts[0], parts[1].number()};
}
