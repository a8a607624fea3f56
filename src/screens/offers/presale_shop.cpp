// A shop whose goods become available as the player recharges.
#include "base/calendar.h"
#include "base/screen.h"
#include "screens/kit/activity_rows.h"
#include "screens/kit/lone_activity.h"
#include "screens/kit/price.h"

namespace {

constexpr Ink white{20, COLOR_RICH::White}, green{20, COLOR_RICH::Green};

class OfferCard : public ClaimLine {
 public:
  OfferCard() : ClaimLine("预售商店1") {}

  void draw(const ActivityCellRecord& cell) override {
    using namespace COLOR_RICH;
    const TableRow row = cell.row();
    const std::int64_t unlock = row["关键字2|key2"];
    // Recharging exactly the amount is enough: at 500 of 500 the cover is gone.
    showIf(unlock > cell.dbindexvalue, "cover");
    write("condition", white("累计充值达到\n") + green(std::to_string(unlock)) + white("元宝"), Align::centre);
    const std::vector<Reward> goods = rewardsOf(cell);
    // A card has room for one item, so at most the first reward is passed on. Adding
    // !goods.empty() moves the end by 1, or by 0 for an empty list, which keeps the range within
    // the vector.
    g_InitItemCell(*this, {.slots = {Tag("item")}, .names = {Tag("name")}}, {goods.begin(), goods.begin() + !goods.empty()});
    const int limit = row["次数限制|limitNum"];
    // Tells how many were taken and not how many remain: 2/5 leaves three. A limit of 0 or less
    // means that there is none.
    write("text", limit > 0 ? "个人限购" + std::to_string(cell.nAwardedTime) + "/" + std::to_string(limit) : "不限购");
    write("full price", inIngots(markup(20, Red, "原价"), markup(20, Red, row["关键字3|key3"])), Align::centre);
    write("price", inIngots(markup(22, White, "现价"), markup(22, White, row["关键字1|key1"])), Align::centre);
    // An offer with a limit also counts as claimed when the limit is reached, even if the cell
    // doesn't say so. Without the check for a limit above 0, goods without one would look claimed
    // from the start.
    showClaim(*this, {}, cell.can, cell.get || (limit > 0 && cell.nAwardedTime >= limit));
    // Comes last, so that the dot stays hidden whatever the steps above have shown.
    hide({"dot"});
  }
};

std::string hourOf(std::int64_t seconds) {
  const std::tm date = dateAt(seconds);
  // Months count from 0 in std::tm, hence the 1. Minutes are dropped, so 10:59 reads as hour 10.
  return std::to_string(date.tm_mon + 1) + "月" + std::to_string(date.tm_mday) + "日" + std::to_string(date.tm_hour) + "时";
}

class Activity_PresellShop : public LoneActivity {
 public:
  explicit Activity_PresellShop(ActivityMenu menu = ActivityMenu::PresellShop)
      : LoneActivity("预售商店", {.pageType = PageType::presaleShop,
                                  .menu = menu,
                                  .closing = Tag("close"),
                                  .sound = Sound::none,
                                  .follows = Means::all}) {}

  void draw(const ActivityDetailRecord& record) override {
    write("time", white("活动时间：") + green(hourOf(record.begintime) + "-" + hourOf(record.endsAt())));
    write("recharged", white("已累计充值金额：") + green(std::to_string(record.dbindexvalue)) + white("元宝"), Align::right);
    picture("title art", "res/UIEditor/Ostrel/yushoustore/" + record.row()["资源图片|strTitlePath"] + ".png");
    list("offers").renew<OfferCard>(cells(), {.gap = 5});
  }
};

Slot<Activity_PresellShop> page;
// Both icons open the same page in one slot, each with its own menu, which the base class receives
// in the constructor.
const ActivityIcon icons[] = {
    {ActivityMenu::PresellShop, HudIcon::presaleShop, [] { return page.open(); }},
    {ActivityMenu::PresellShop_Open, HudIcon::newServersPresaleShop, [] { return page.open(ActivityMenu::PresellShop_Open); }}};

}  // namespace
