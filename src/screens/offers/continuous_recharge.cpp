// Rewards for recharging on several days, or on each day of an activity.
#include "base/calendar.h"
#include "base/screen.h"
#include "base/server_clock.h"
#include "screens/kit/activity_hub.h"
#include "screens/kit/activity_rows.h"
#include "screens/shop.h"

namespace {

using PageType::severalDaysRecharge, PageType::everyDayRecharge;
// One day in seconds, 86,400. It turns a row's day number into a start time, and it is also the
// age at which a reward counts as late.
constexpr std::int64_t day = 24 * 60 * 60;

class DayLine : public RewardLine {
 public:
  DayLine() : RewardLine(6) {}
  void draw(const ActivityCellRecord& cell) override {
    using namespace COLOR_RICH;
    RewardLine::draw(cell);
    caption("领 取", "已领取");
    if (pageTypeOf(cell.mainid) == severalDaysRecharge) {
      // This kind of row counts days, and the count shown stops at the goal: with 5 days needed, a
      // value of 3 gives a red 3/5 and a value of 7 gives a green 5/5.
      const std::int64_t needed = cell.row()["关键字1|key1"];
      const bool reached = cell.dbindexvalue >= needed;
      add(markup(20, reached ? Green : Red,
                 "  " + std::to_string(reached ? needed : cell.dbindexvalue) + "/" + std::to_string(needed) + "天"));
      return;
    }
    // The subId counts from 1, so row 1 starts at begintime itself and row 3 starts two days, or
    // 172,800 seconds, later.
    const std::int64_t start = cell.begintime + (cell.row()["子条目|subId"].integer() - 1) * day;
    const std::tm date = dateAt(start);
    write("text", markup(20, Green, std::to_string(date.tm_mon + 1) + "月" + std::to_string(date.tm_mday) + "日") +
                      markup(20, White, "满足条件可领取"));
    // Replaces the caption set above once a full day has passed since the row's own day began. At
    // exactly 86,400 seconds the claim already counts as late.
    if (cell.can && server.time() - start >= day) caption("补 领", "已领取");
  }
};

class Activity_Perfect_ContinueCharge : public ActivityPage {
 public:
  Activity_Perfect_ContinueCharge() : ActivityPage("特惠活动6") {
    list("rows")->showBar(false);
    write("go text", "前往充值");
    onTap("go", [this] { leave(UI_payMain()); });
  }
  void draw(const ActivityDetailRecord&) override { list("rows").renew<DayLine>(cells(), {.gap = 8}); }
};

HostedPage<Activity_Perfect_ContinueCharge> page{
    {severalDaysRecharge, everyDayRecharge}, {}, {.banner = bannerLike("juemiaohuodong/*.jpg")}};

}  // namespace
