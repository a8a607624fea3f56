// Registers a page of the welfare centre. Its tab has a name and the number of rewards that wait there:
//   Slot<Activity_GrowingFund> page{[] { return UI_welfareManager(levelFund); }};
//   const WelfareTab tab{levelFund, "成长基金", page, [] { return page.open(); }};
// The page's layout is 1022 by 642 pixels. Call welfareChanged() when the number has changed.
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
