// A shop whose goods cost black jade. After the activity, black jade has no use.
#include "base/screen.h"
#include "screens/dialogs.h"
#include "screens/kit/activity_rows.h"
#include "screens/kit/lone_activity.h"
#include "screens/kit/slots.h"
#include "screens/shop.h"
#include "state/items.h"
#include "state/per_sign_in.h"

namespace {

using namespace COLOR_RICH;
constexpr Ink white{22, White}, white20{20, White};

// Separate flags, so that silencing the question before an exchange does not silence the notice
// about the end.
PerSignIn<bool> exchangesAtOnce, knowsOfTheEnd;

// Turns the entry's exchange costs into rewards, so that namesOf and the item cells can treat both
// sides of the trade alike.
std::vector<Reward> costsOf(const TableRow& entry) {
  std::vector<Reward> costs;
  for (const auto& [item, count] : exchangeCosts(entry)) costs.push_back({item, static_cast<double>(count)});
  return costs;
}

// Joins the things with "、", each in its item's colour. A missing count reads as 1, so two of A
// and an uncounted B become "A*2、B*1".
std::string namesOf(const std::vector<Reward>& things) {
  std::string names;
  for (const Reward& thing : things)
    names += (names.empty() ? "" : white("、")) +
             markup(22, itemColour(thing.itemId), itemName(thing.itemId) + "*" + numberText(thing.count.value_or(1)));
  return names;
}

class JadeLine : public Row<ActivityCellRecord> {
 public:
  JadeLine() : Row("墨玉商城1") {
    // The question and the claim both use the entry as it is at the tap. The callback holds its
    // own copy, so a redraw of the row while the question is open cannot change what gets claimed.
    onTap("exchange", [this] {
      askUnless(exchangesAtOnce,
                white("是否消耗") + namesOf(costsOf(entry().row())) + white("兑换") + namesOf(rewardsOf(entry())) + white("?"),
                [cell = entry()] { claim(cell); });
    });
  }

  void draw(const ActivityCellRecord& cell) override {
    const TableRow row = cell.row();
    const std::vector<Reward> costs = costsOf(row), rewards = rewardsOf(cell);
    // A plus sign stands between neighbouring costs: one cost shows none, two show the first sign,
    // three show both.
    for (int plus = 0; plus < 2; ++plus) showIf(std::ssize(costs) > plus + 1, nth("plus", plus));
    showIf(rewards.size() > 1, "plus reward");
    g_InitItemCell(*this, {.slots = inRow("cost1", 3), .scale = 0.9f}, costs);
    g_InitItemCell(*this, {.slots = inRow("reward1", 2), .scale = 0.9f}, rewards);

    const int tenths = row["文字1|text1"];
    // The discount sign exists for 1 to 9, each with its own picture, such as 8zhe.png for 8.
    // Other values hide it.
    showIf(tenths >= 1 && tenths <= 9, "discount");
    picture("discount", "res/UIEditor/Ostrel/jingcaihuodong2/" + std::to_string(tenths) + "zhe.png");
    showClaim(*this, {Tag("exchange"), Tag("stamp"), Tag("dot")}, cell);

    constexpr int wholeActivity = 2;
    // Kind 0 means no limit is shown, 2 a limit for the whole activity, and other values a daily
    // one. Kind 1 with three left reads "每日限购:3".
    const int kind = row["关键字4|key4"], left = cell.timesLeft();
    showIf(kind != 0, "limit");
    write("limit", white20((kind == wholeActivity ? "活动期限购:" : "每日限购:") + std::to_string(left)), Align::centre);
  }
};

class Activity_JetShop : public LoneActivity {
 public:
  Activity_JetShop()
      : LoneActivity("墨玉商城", {.pageType = PageType::jadeShop,
                                  .closing = "close",
                                  .timeLeft = "time left",
                                  .news = "news",
                                  .follows = Means::all}) {
    onTap("recharge", [this] { leave(UI_payMain()); });
    list("description").write(white20("活动介绍：" + mydb_huodongzhu_tbl[mainId]["活动内容描述|text1"]));
  }

  void draw(const ActivityDetailRecord& record) override {
    write("value", markup(22, Green, record.dbindexvalue));
    list("offers").renew<JadeLine>(cells(), {.gap = 8});
    constexpr double day = 24 * 60 * 60;
    // The exchange sets the flag on the first draw, whatever time is left, so later draws of this
    // page do not raise the notice again. Exactly one day left, 86400 seconds, still counts as
    // near the end.
    if (!std::exchange(warned, true) && record.secondsLeft() <= day)
      askUnless(knowsOfTheEnd, white("黑玉即将清空，请注意及时兑换!"), [] {});
  }

 private:
  bool warned = false;
};

Slot<Activity_JetShop> page;
const ActivityIcon icon{ActivityMenu::JetShop, HudIcon::jadeShop, [] { return page.open(); }};

}  // namespace
