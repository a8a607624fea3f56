// Pages of the welfare centre. Each is a tab with its name, and says how many rewards wait behind it:
//   Slot<GrowingFund> page{[] { return UI_welfareManager(levelFund); }};
//   const WelfareTab tab{levelFund, "成长基金", page, [] { return page.open(); }};
// Its layout is 1022 by 642. Whoever answers calls welfareChanged() when the answer changes.
#pragma once
#include <functional>

#include "base/page.h"
#include "state/welfare.h"

struct WelfareTab {
  WelfareTab(welfareType, const char* name, SlotBase& page, std::function<NodeRef()> open);

  welfareType kind;
  const char* name;
  SlotBase& page;
  std::function<NodeRef()> open;
};
