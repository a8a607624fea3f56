// The fortune package: the player buys it once and gets rewards every week.
#include "base/screen.h"
#include "base/server_clock.h"
#include "screens/kit/activity_rows.h"
#include "screens/kit/dates.h"
#include "screens/kit/slots.h"
#include "screens/kit/welfare_tab.h"
#include "screens/offers.h"
#include "state/shop.h"
#include "world/roles.h"

namespace {

constexpr int payId = 3, fortuneKind = 10;

// Takes fractions of a day: 0.5 adds 43,200 seconds and 7 adds 604,800. The product is cut to
// whole seconds before it is added.
std::string dateAfter(std::int64_t start, double days) {
  return dateText(start + static_cast<std::int64_t>(days * 24 * 60 * 60), "%Y/%m/%d");
}

class WeekLine : public Row<TableRow> {
 public:
  WeekLine() : Row("回归福利2") {
    onTap("claim", [this] { send_msg_stCaiyunHTGetPrize(entry().key()); });
  }

  void draw(const TableRow& week) override {
    const FortunePackage& fortune = WelfareInfo->fortune;
    // The time of purchase doubles as the mark for having bought, with 0 for not yet. Until then
    // the dates are counted from now, as they would fall if the player bought at this moment.
    const std::int64_t start = fortune.bought ? fortune.bought : server.time();
    write("text", "第" + g_numChangeCharacter(index() + 1) + "周");
    write("dates", dateAfter(start, week["开始领取天数"].number()) + "-" + dateAfter(start, week["结束领取天数"].number()));
    g_InitItemCell(*this, {.slots = inRow("slot1", 5), .scale = 0.8f}, readRewards(week["奖励"]));
    const bool can = fortune.can(week);
    // Claimed weeks are looked up by the key of the table row, the same key that a tap sends, and
    // not by the week's place in the list.
    showClaim(*this, {}, can, fortune.had.contains(week.key()));
    write("claim text", can ? "可领取" : "领取");
  }
};

class Activity_CaiYun : public Page {
 public:
  Activity_CaiYun() : Page("财运") {
    // The purchase counts as done as soon as a time of purchase is known.
    onTap("buy", [] { doPaySDK(payId, fortuneKind, [] { return WelfareInfo->fortune.bought != 0; }); });
    for (Event<>* change : {&welfareChanged, &heroChanged}) listen(*change, [this] { update(); });
    update();
  }

  void update() override {
    const bool bought = WelfareInfo->fortune.bought;
    write("buy text", bought ? "已购买" : "￥" + std::to_string(priceInYuan(payId)));
    grey("buy", bought);
    list("weeks").renew<WeekLine>(fortuneWeeks(), {.gap = 6});
  }
};

// The slot's own opener goes through the welfare page, whereas the tab below opens this page
// directly.
Slot<Activity_CaiYun> page{[] { return UI_welfareManager(welfareType::fortunePackage); }};
const WelfareTab tab{welfareType::fortunePackage, "财运礼包", page, [] { return page.open(); }};

}  // namespace
