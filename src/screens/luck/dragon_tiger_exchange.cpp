// A shop whose goods cost prizes of the draws of dragon and tiger.
#include "screens/kit/lone_activity.h"
#include "screens/luck/dragon_tiger.h"
#include "state/resources.h"

namespace {

using namespace COLOR_RICH;

// One item on offer. Its reward and its price are both written as "id:count" in the table row of
// the activity cell, and a tap claims the entry that the row holds at that moment.
class GoodsCell : public Row<ActivityCellRecord> {
 public:
  GoodsCell() : Row("龙虎兑换1") {
    onTap("exchange", [this] { claim(entry()); });
  }

  void draw(const ActivityCellRecord& good) override {
    const TableRow row = good.row();
    g_InitItemCell(*this, {.slots = {Tag("item")}, .names = {Tag("name")}}, readRewards(row["奖励物品|awardItem"], ":"));
    const Pieces price = Split(row["所需物品|needItem"], ":");
    const int left = good.timesLeft();
    // Needs both a remaining exchange and enough of the currency. For a price of "701001:500",
    // price[0] is the item to look up and price[1] the 500 that the player must hold.
    const bool can = left > 0 && heldOf(price[0]) >= price[1];
    picture("currency", "res/img/icon/" + mydb_item_base_tbl[price[0]]["物品图标|IconID"] + ".png");
    // Red also when the exchanges are used up, since can covers both conditions. The text below
    // tells the two cases apart.
    write("price", markup(22, can ? White : Red, price[1]));
    write("exchange text", left > 0 ? "剩余" + std::to_string(left) + "次" : "次数不足");
    grey("exchange", !can);
  }
};

// The list is rebuilt from cells() in draw(). Exchanging or winning items changes what the player
// can afford, so the page also updates on itemsChanged, which keeps the prices' colours and the
// buttons right.
class Activity_DragonTiger_Exchange : public LoneActivity {
 public:
  Activity_DragonTiger_Exchange()
      : LoneActivity("龙虎兑换", {.pageType = PageType::dragonTigerExchange,
                                  .menu = ActivityMenu::DragonTiger,
                                  .closing = "close",
                                  .follows = Means::all}) {
    listen(itemsChanged, [this] { update(); });
  }
  void draw(const ActivityDetailRecord&) override { list("goods").renew<GoodsCell>(cells(), {.gap = 10, .perLine = 2}); }
};

Slot<Activity_DragonTiger_Exchange> page;

}  // namespace

NodeRef UI_Activity_DragonTiger_Exchange() { return page.open(); }
