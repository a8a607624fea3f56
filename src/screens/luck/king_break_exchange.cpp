/*
 * Lets the player spend activity points on goods. The page shows the points held and one row for
 * each cell of its activity, and a tap on a row's button claims that row's cell. With no main id
 * there is nothing to show, so the constructor lists no rows at all. Opening and closing go
 * through one slot, which the two functions at the end share.
 */
#include "base/screen.h"
#include "screens/kit/activity_rows.h"
#include "screens/kit/lone_activity.h"
#include "screens/kit/slots.h"
#include "screens/luck/king_break.h"

namespace {

using namespace COLOR_RICH;
constexpr Ink white{20, White}, orange{20, Orange};

class OfferRow : public Row<ActivityCellRecord> {
 public:
  OfferRow() : Row("王者闯关1.5") {
    onTap("exchange", [this] { claim(entry()); });
  }
  void draw(const ActivityCellRecord& cell) override {
    const TableRow row = cell.row();
    constexpr int wholeActivity = 2;
    // Only the value 2 makes the limit count for the whole activity; any other value gets the
    // label for a daily limit. With 3 times left, a daily offer reads 今日限兑3次.
    const std::string_view period = row["关键字4|key4"] == wholeActivity ? "活动期限兑" : "今日限兑";
    write("name", markup(20, Green, std::string(period) + std::to_string(cell.timesLeft()) + "次"));
    write("price", white("需要扣除") + orange(row["关键字1|key1"]) + white("积分"));
    g_InitItemCell(*this, {.slots = inRow("icon", 3)}, rewardsOf(cell));
    showClaim(*this, {.button = "exchange"}, cell);
  }
};

class Activity_KingBreak_Exchange : public LoneActivity {
 public:
  Activity_KingBreak_Exchange()
      : LoneActivity(
            "王者闯关1",
            {.pageType = PageType::kingBreakExchange, .menu = ActivityMenu::KingBreak, .closing = "mask", .sound = Sound::none}) {
    write("title", "积分兑换");
    if (mainId) showKnown();
    else list("goods").show<OfferRow>(std::vector<ActivityCellRecord>());  // the activity with the goods doesn't run
  }

  void draw(const ActivityDetailRecord& record) override {
    write("held", orange("当前积分:" + std::to_string(record.dbindexvalue)));
    list("goods").renew<OfferRow>(cells(), {.gap = 5});
  }
};

Slot<Activity_KingBreak_Exchange> page;

}  // namespace

NodeRef UI_Activity_KingBreak_Exchange() { return page.open(); }
void CloseUI_Activity_KingBreak_Exchange() { page.close(); }
