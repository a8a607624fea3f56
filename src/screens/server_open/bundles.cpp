// Bundles for sale after a merge of servers. Each gives some items at once and some every day.
#include <algorithm>

#include "base/screen.h"
#include "screens/dialogs.h"
#include "screens/kit/activity_hub.h"
#include "screens/kit/item_icon.h"
#include "state/amounts.h"
#include "state/items.h"
#include "state/merge.h"
#include "world/roles.h"

namespace {

constexpr Ink white{20, COLOR_RICH::White}, green{20, COLOR_RICH::Green};

class BundleRow : public Row<int> {
 public:
  BundleRow() : Row("合区活动7") {
    hide({"icon1", "icon2", "sum1", "sum2"});
    write("stamp text", "今日已领");
    // The same button claims the daily items once the bundle is bought. Before that it buys,
    // provided the ingots cover the price; exactly the price is enough.
    onTap("buy", [this] {
      const int id = entry();
      if (bundles->bought(id)) return send_msg_2_142(id);
      if (mydb_juhuasuan_tbl[id]["价格"] > PlayerPool.getHero()->dwZhuGold) return PushMsg("元宝不足");
      send_msg_2_141(id);
    });
  }

  void draw(const int& id) override {
    const TableRow row = mydb_juhuasuan_tbl[id];
    const int item = row["物品"];
    iconIn(widget("item")).setItemData(item);
    write("name", markup(20, itemColour(item), itemName(item)));
    write("line1", "首次立得:" + row["第一次购买数量"] + "个");
    write("line2", "每日赠送:" + row["每日领取数量"] + "个");
    write("line3", row["价格"] + "元宝");
    // A row has three states: not bought shows the button for buying, bought shows it for claiming
    // with a dot, and claimed today shows the stamp instead of the button.
    const bool bought = bundles->bought(id), claimed = bought && bundles->claimedToday(id);
    write("buy text", bought ? "领取" : "购买");
    showIf(!claimed, "buy");
    showIf(claimed, "stamp");
    showIf(bought && !claimed, "dot");
  }
};

class Bundles : public ActivityPage {
 public:
  Bundles() : ActivityPage("合区活动8") {
    widget<List>("offers")->showBar(false);
    // Row 0 of the table describes the bonus and not a bundle, which is why offers leaves it out.
    iconIn(widget("bonus item"), 0.8f).setItemData(mydb_juhuasuan_tbl[0]["物品"]);
    onTap("bonus", [] { send_msg_2_142(0); });
    onTap("buy all", [] { askForAll(); });
    listen(bundlesChanged, [this] { update(); });
    // Asks for the bundles' state after the listener is in place, so the answer redraws the page.
    send_msg_2_140();
  }

  void draw(const ActivityDetailRecord&) override {
    list("offers").renew<BundleRow>(offers(), {.gap = 15});
    grey("bonus", !bundles->canClaimBonus());
    // Stays grey until the state is known, because what is left to buy can't be told before.
    grey("buy all", !bundles->known || hasAll());
  }

 private:
  static std::vector<int> offers() {
    std::vector<int> ids;
    for (const TableRow row : mydb_juhuasuan_tbl)
      if (row.key() != 0) ids.push_back(row.key());
    return ids;
  }
  // What the hero can still buy. The server's masks have no place for ids beyond the last one.
  static std::vector<int> rest() {
    std::vector<int> ids = offers();
    std::erase_if(ids, [](int id) { return id > BundleRecord::last || bundles->bought(id); });
    return ids;
  }
  // Id 0 means the whole set in a purchase, as in askForAll, so having bought it counts as having
  // everything.
  static bool hasAll() { return bundles->bought(0) || rest().empty(); }
  static std::int64_t priceOfRest() {
    std::int64_t price = 0;
    // Only what is left is charged: of bundles at 100, 200 and 300 with the second one bought, the
    // rest costs 400.
    for (const int id : rest()) price = sumOf(price, mydb_juhuasuan_tbl[id]["价格"]);
    return price;
  }
  static void askForAll() {
    const auto question = [] {
      if (hasAll()) return std::string();
      return white("是否花费") + green(std::to_string(priceOfRest()) + "元宝") + white("购买全部套餐？");
    };
    const auto buy = [] {
      // The price is added up again on confirmation, since a bundle may have been bought while the
      // question was open.
      if (priceOfRest() > PlayerPool.getHero()->dwZhuGold) return PushMsg("元宝不足");
      send_msg_2_141(0);
    };
    PushUI(UI_CommonTipBox(question, {.onOk = buy, .align = Align::centre}));
  }
};

HostedPage<Bundles> page{{PageType::bundleDeals}};

}  // namespace
