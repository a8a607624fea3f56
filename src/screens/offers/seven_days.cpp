// Two offers at a discount for each of the server's first seven days. The offers of earlier days stay on sale.
#include "base/screen.h"
#include "screens/kit/activity_hub.h"
#include "screens/kit/activity_rows.h"
#include "screens/kit/item_icon.h"
#include "screens/kit/price.h"
#include "screens/kit/waiting.h"
#include "state/vip.h"
#include "world/roles.h"

namespace {

// A level of 0 or less sets no condition and gives an empty text.
std::string needed(int vip) {
  if (vip <= 0) return "";
  return vipName(vip) + "以上可以购买";
}

// One discounted offer, with its first reward, both prices, the discount badge and the reason why
// it can't be bought.
class DayOffer : public ClaimLine {
 public:
  DayOffer() : ClaimLine("限购商品") {}

  void draw(const ActivityCellRecord& cell) override {
    using namespace COLOR_RICH;
    const TableRow row = cell.row();
    // can wins over get: an offer with both flags set is drawn as still for sale, not as bought.
    showClaim(*this, {}, cell.can, cell.get && !cell.can);
    // Must follow showClaim, so that the dot stays hidden whatever the claim state is.
    hide({"dot"});
    const std::vector<Reward> goods = rewardsOf(cell);
    showIf(!goods.empty(), "item");
    if (!goods.empty()) {
      iconIn(widget("item"), 1.3f).setItemData(goods[0].itemId, goods[0].count);
      write("name", markup(20, itemColour(goods[0].itemId), itemName(goods[0].itemId)));
    }
    const Cell full = row["关键字1|key1"], now = row["关键字2|key2"];
    const auto price = [](const char* words, const Cell& ingots) {
      return inIngots(markup(20, White, words), markup(20, Orange, ingots));
    };
    write("full price", price("原价：", full));
    write("price", price("现价：", now));
    // The price in tenths of the full price, rounded down: 300 of 1000 gives 3, and 50 of 200
    // gives 2. A full price of 0 gives 10, which avoids the division and hides the badge.
    const int tenths = full > 0 ? static_cast<int>(now * 10 / full) : 10;
    showIf(tenths >= 1 && tenths <= 9, "discount");
    picture("discount", "res/UIEditor/Ostrel/xiangou/zhe" + std::to_string(tenths) + ".png");
    const int vip = row["关键字3|key3"];
    write("text", needed(vip));
    const RoleRef<HeroRecord> hero = PlayerPool.getHero();
    const bool known = hero->VIPLevel >= vip, rich = hero->dwZhuGold >= now;
    // The VIP level is checked first, so a hero who lacks both reads about the level and not about
    // the ingots.
    const char* words = !known ? "VIP等级不足" : !rich ? "元宝不足" : "购买";
    caption(cell.can ? markup(24, PaleGold, "购买") : words, "已购买");
  }
};

class Activity_7DayPurchase : public ActivityPage {
 public:
  Activity_7DayPurchase() : ActivityPage("限购") {
    for (int day = 1; day <= days; ++day) onTap(nth("day", day), [this, day] { choose(day); });
    // While an answer is awaited, a redraw would end the waiting in draw() and show the old day,
    // so changes of the hero are passed over.
    listen(heroChanged, [this] {
      if (!waiting) update();
    });
  }

  void draw(const ActivityDetailRecord& record) override {
    waiting.end();
    // shown is the day on display, open the latest day on sale. With shown 2 and open 4, button 2
    // is on, 1, 3 and 4 are off, and 5 to 7 look like days to come.
    const int shown = dayOf(record.subid), open = dayOf(newest());
    for (int day = 1; day <= days; ++day) {
      const Ref<Image> button = widget<Image>(nth("day", day));
      button->wear(day == shown ? "tab.on" : day <= open ? "tab.off" : "tab.later");
      (day <= open ? FUN_Shader_Close : FUN_Shader_HD)(button);
    }
    std::vector<ActivityCellRecord> offers = cells();
    if (offers.size() > 2) offers.resize(2);
    list("offers").renew<DayOffer>(offers, {.gap = 8, .perLine = 2});
  }

 private:
  // Reads the day from the activity's first entry; 0 means that it has no entries.
  static int dayOf(int mainId) {
    const std::vector<TableRow>& offers = entriesOf(mainId);
    return offers.empty() ? 0 : int(offers[0]["文字2|text2"]);
  }
  // The highest main id among the open activities of this type, or 0 if none is open.
  static int newest() {
    int last = 0;
    for (const int mainId : ActivityInfo->openIn(ActivityMenu::Open))
      if (pageTypeOf(mainId) == PageType::sevenDayPurchase) last = std::max(last, mainId);
    return last;
  }
  void choose(int day) {
    // Relies on consecutive main ids in the order of the days. If the newest id is 1005 on day 5,
    // day 2 is 1005 - 5 + 2 = 1002.
    const int open = dayOf(newest()), mainId = newest() - open + day;
    if (day > open) return PushMsg("活动尚未开启");
    // Asks even for the day that is shown, since the answer for another day may still come.
    waiting.ask([mainId] { send_msg_28_59(menuOf(mainId), mainId); });
  }

  static constexpr int days = 7;
  Waiting waiting{*this, "offers"};
};

// Defined before the page because objects in one file are initialised in order, and the page's
// constructor takes this text.
const std::string countdown = markup(20, COLOR_RICH::Orange, "活动倒计时：");
HostedPage<Activity_7DayPurchase> page{{PageType::sevenDayPurchase}, {}, {.time = countdown, .words = ""}};

}  // namespace
