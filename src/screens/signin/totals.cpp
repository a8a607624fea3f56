// Further pages of the luxury sign-in: rewards for the number of days signed, and a shop for points.
#include <algorithm>
#include <memory>

#include "base/screen.h"
#include "screens/dialogs.h"
#include "screens/kit/activity_hub.h"
#include "screens/kit/activity_rows.h"
#include "screens/kit/item_icon.h"
#include "screens/kit/tabs.h"
#include "screens/shop.h"
#include "state/king_sign.h"
#include "state/per_sign_in.h"

namespace {

using namespace COLOR_RICH;
constexpr Ink white{22, White}, white20{20, White}, brightGold{20, BGold}, green{22, Green};

class SignPage : public ActivityPage {
 public:
  explicit SignPage(std::string_view layout) : ActivityPage(layout) {
    list("offers")->showBar(false);
    onTap("recharge", [this] { leave(UI_payMain()); });
  }
  void draw(const ActivityDetailRecord& record) override {
    write("recharged", white20("今日已充值：") + markup(20, Green, std::to_string(record.dayYB) + "元宝"));
  }
};

// Maps a category of the table to its counter: 1 to 3 are the tiers and 4 is a signature in any of
// them. A category outside this range counts 0 days instead of reading past the array.
int daysSigned(int category) {
  const KingSignRecord& record = *kingSignRecord;
  const int counts[] = {0, record.nSilverCount, record.nGoldCount, record.nKingCount, record.nAnyCount};
  return category > 0 && category < std::ssize(counts) ? counts[category] : 0;
}

class TotalLine : public RewardLine {
 public:
  TotalLine() : RewardLine(6) {}
  void draw(const ActivityCellRecord& cell) override {
    RewardLine::draw(cell);
    const TableRow row = cell.row();
    const int target = row["关键字2|key2"];
    // The count is capped at the target, so 9 days signed for a target of 7 read as 7/7.
    write("text",
          brightGold("本期累积" + row["文字1|text1"] + ":(" + std::to_string(std::min(daysSigned(row["关键字1|key1"]), target)) +
                     "/" + std::to_string(target) + ")"));
  }
};

class Activity_KingSign_ContinueSign : public SignPage {
 public:
  Activity_KingSign_ContinueSign() : SignPage("豪华签到3") {
    // Skips changes while the page's record has no subid, because a draw creates the tabs and
    // fixes their names from the entries present at that moment.
    listen(kingSignChanged, [this] {
      if (record().subid) update();
    });
  }
  void draw(const ActivityDetailRecord& record) override {
    SignPage::draw(record);
    const std::vector<ActivityCellRecord> all = cells();
    // The tabs take their names from the entries, so they can't be made before the first draw.
    // Later draws keep them, and with them the player's chosen tab.
    if (!tabs)
      tabs = std::make_unique<Tabs>(*this, Tag("categories"), namesOf(all), [this](int) {
        // The list is shared by the tabs, so without this a new category would open at the scroll
        // position of the last one.
        list("offers")->toStart();
        update();
      });
    // Tabs count from 0 and categories from 1, so tab 2 shows the entries of category 3.
    std::vector<ActivityCellRecord> shown;
    for (const ActivityCellRecord& cell : all)
      if (categoryOf(cell) == tabs->chosen() + 1) shown.push_back(cell);
    // Looks through the entries of every category, not just the shown ones, so that a dot can
    // point to a reward on another tab. A reward counts if it can be claimed and hasn't been yet.
    for (int tab = 0; tab < 4; ++tab)
      tabs->dot(tab, std::ranges::any_of(all, [&](const ActivityCellRecord& cell) {
                  return categoryOf(cell) == tab + 1 && cell.can && !cell.get;
                }));
    list("offers").renew<TotalLine>(std::move(shown), {.gap = 8});
  }

 private:
  static int categoryOf(const ActivityCellRecord& cell) { return cell.row()["关键字1|key1"]; }
  // Returns the tabs' names. The first reward of a category names it.
  static std::vector<std::string_view> namesOf(const std::vector<ActivityCellRecord>& cells) {
    // These names remain for categories without an entry, which keeps the number and order of the
    // tabs fixed.
    std::vector<std::string_view> names{"白银签到", "黄金签到", "王者签到", "任意签到"};
    for (int category = 1; category <= std::ssize(names); ++category)
      if (const auto first = std::ranges::find(cells, category, categoryOf); first != cells.end())
        names[category - 1] = first->row()["文字1|text1"].text();
    return names;
  }
  std::unique_ptr<Tabs> tabs;
};

// Separate from the flag for making up days, so silencing one question leaves the other in place.
PerSignIn<bool> exchangeAtOnce;

class PointsOffer : public Row<ActivityCellRecord> {
 public:
  PointsOffer() : Row("豪华签到2") {
    onTap("exchange", [this] { ask(); });
  }
  void draw(const ActivityCellRecord& cell) override {
    const TableRow row = cell.row();
    const std::vector<Reward> goods = rewardsOf(cell);
    // Shows the first reward alone. An offer without rewards leaves the icon as it is.
    if (!goods.empty()) iconIn(widget("goods")).setItemData(goods[0].itemId, goods[0].count);
    write("limit", brightGold("个人限购" + std::to_string(cell.nAwardedTime) + "/" + row["次数限制|limitNum"]));
    write("price", white20(row["关键字1|key1"].text()));
    showClaim(*this, {"exchange", "stamp", "dot"}, cell);
  }

 private:
  // The cell is copied into the callback, so the claim is for the offer that was asked about even
  // if the list is renewed meanwhile.
  void ask() const {
    const ActivityCellRecord cell = entry();
    askUnless(
        exchangeAtOnce, white("是否消耗") + green(cell.row()["关键字1|key1"].text()) + white("签到积分兑换该道具？"),
        [cell] { claim(cell); }, "本次登录不再显示");
  }
};

class Activity_KingSign_Shop : public SignPage {
 public:
  Activity_KingSign_Shop() : SignPage("豪华签到1") {}
  void draw(const ActivityDetailRecord& record) override {
    SignPage::draw(record);
    // Unlike the totals, the offers aren't filtered: each cell of the activity becomes a card, two
    // to a line.
    list("offers").renew<PointsOffer>(cells(), {.gap = 8, .perLine = 2});
  }
};

// Ties each page class to the page type under which the hub shows it.
HostedPage<Activity_KingSign_ContinueSign> totals{{PageType::signInTotals}};
HostedPage<Activity_KingSign_Shop> shop{{PageType::signInShop}};

}  // namespace
