// A shop with discounts for VIP levels, and a tab for each group of goods.
#include "base/screen.h"
#include "screens/kit/activity_hub.h"
#include "screens/kit/activity_rows.h"
#include "screens/kit/price.h"
#include "screens/kit/slots.h"
#include "screens/kit/tabs.h"

namespace {

class GoodsLine : public ClaimLine {
 public:
  GoodsLine() : ClaimLine("新春活动4") {}

  void draw(const ActivityCellRecord& cell) override {
    using namespace COLOR_RICH;
    const TableRow row = cell.row();
    // Grey both for goods already bought and for those that can't be bought now.
    grey("claim", cell.get || !cell.can);
    const int limit = row["次数限制|limitNum"];
    constexpr int wholeActivity = 2;
    // A limit of 0 or less means unlimited. Otherwise the text shows the purchases that are left,
    // not the limit itself, and the fourth key tells whether they count for the whole activity or
    // for a day.
    write("limit", limit <= 0
                       ? "不限购"
                       : (row["关键字4|key4"] == wholeActivity ? "活动限购:" : "每日限购:") + std::to_string(cell.timesLeft()));
    write("text", markup(22, PaleGold, "VIP" + row["关键字3|key3"] + "特权"));
    write("prices", inIngots(markup(22, Red, "原价 "), markup(22, Red, row["关键字1|key1"])) + "\n" +
                        inIngots(markup(22, White, "现价 "), markup(22, White, row["关键字2|key2"])));
    g_InitItemCell(*this, {.slots = inRow("slot1", 4), .scale = 0.8f}, rewardsOf(cell));
  }
};

// Sorts the cells into groups by their type number and shows one group per tab.
class NewYearVip : public ActivityPage {
 public:
  NewYearVip() : ActivityPage("新春活动2") {}

  void draw(const ActivityDetailRecord&) override {
    // Empties the groups but remembers how many there were. The count is 0 on the first draw, so
    // the tabs get built then.
    const std::size_t before = std::exchange(groups, {}).size();
    // The map keeps the groups sorted by number, and a tab's position is the group's position:
    // numbers 1, 3 and 7 become tabs 0, 1 and 2.
    for (const ActivityCellRecord& cell : cells()) groups[cell.row()["类型数字|Digital"]].push_back(cell);
    if (groups.empty()) return;
    if (groups.size() != before) {  // another activity of the same group has been told
      std::vector<std::string_view> names;
      for (const auto& [group, goods] : groups) names.push_back(goods[0].row()["文字1|text1"]);
      // Replaces the old tabs, whose names and number no longer fit the groups.
      tabs.emplace(*this, Tag("tabs"), names, [this](int) {
        list("offers")->toStart();
        showGoods();
      });
    }
    showGoods();
  }

 private:
  void showGoods() {
    // The chosen position is held within the groups. Needs at least one group and existing tabs,
    // which draw() ensures before it calls this.
    const auto group = std::next(groups.begin(), std::min<std::ptrdiff_t>(tabs->chosen(), std::ssize(groups) - 1));
    list("offers").renew<GoodsLine>(group->second, {.gap = 8});
  }

  std::map<int, std::vector<ActivityCellRecord>> groups;
  std::optional<Tabs> tabs;
};

HostedPage<NewYearVip> page{{PageType::vipShop}, {}, {.time = "活动倒计时："}};

}  // namespace
