// Rewards for the ingots that the hero recharges today.
#include <algorithm>

#include "base/screen.h"
#include "screens/kit/activity_hub.h"
#include "screens/kit/activity_rows.h"

namespace {

class RechargeLine : public RewardLine {
 public:
  void draw(const ActivityCellRecord& cell) override {
    RewardLine::draw(cell);
    // A reward that was claimed before may have been earned again.
    showClaim(*this, {}, cell.can, cell.get && !cell.can);
    const std::int64_t goal = cell.row()["关键字1|key1"];
    add(markup(20, COLOR_RICH::Green, "  " + std::to_string(std::min(cell.dayYB, goal)) + "/" + std::to_string(goal)));
  }
};

class DailyRecharge : public ActivityPage {
 public:
  DailyRecharge() : ActivityPage("精彩活动10") {}
  void draw(const ActivityDetailRecord&) override { list("rows").renew<RechargeLine>(cells(), {.gap = 8}); }
};

HostedPage<DailyRecharge> page{{PageType::dailyRecharge}, {ActivityMenu::Operate}};

}  // namespace
