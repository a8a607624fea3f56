// Goods for one yuan each, in a scrolling row.
#include "screens/kit/activity_hub.h"
#include "screens/kit/activity_rows.h"
#include "screens/kit/scroll_arrows.h"
#include "screens/shop.h"

namespace {

using namespace COLOR_RICH;

class OfferOfOneYuan : public ClaimLine {
 public:
  OfferOfOneYuan() : ClaimLine("精彩活动22.5") {}
  void draw(const ActivityCellRecord& cell) override {
    // The base class draws first, because the caption and the hidden dot below replace its own.
    ClaimLine::draw(cell);
    const TableRow row = cell.row();
    // Both prices are written just as the table has them, without any conversion.
    write("full price", markup(20, PaleGold, "原价 " + row["关键字3|key3"]));
    write("price", markup(20, PaleGold, "现价 " + row["关键字2|key2"]));
    std::vector<Reward> goods = rewardsOf(cell);
    // The line has one slot, so only the first reward is kept. The test matters for an entry
    // without rewards: resize(1) would add a blank one to an empty list.
    if (goods.size() > 1) goods.resize(1);
    g_InitItemCell(*this, {.slots = {Tag("item")}}, goods);
    caption("一元购买", "已购买");
    hide({"dot"});
  }
};

class Activity_Festval_OneDollar : public ActivityPage {
 public:
  Activity_Festval_OneDollar() : ActivityPage("精彩活动22") {
    list("offers")->showBar(false);
    showScrollArrows(*this, "offers");
    onTap("recharge", [this] { leave(UI_payMain()); });
  }

  void draw(const ActivityDetailRecord& record) override {
    list("offers").renew<OfferOfOneYuan>(cells(), {.gap = 10});
    // The total comes from the activity's record and not from the offers, so it is written once
    // for the whole page.
    write("recharged", markup(20, White, "已累计充值：") + markup(20, Green, std::to_string(record.dbindexvalue) + "元宝"),
          Align::right);
  }
};

HostedPage<Activity_Festval_OneDollar> page{{PageType::oneYuan}};

}  // namespace
