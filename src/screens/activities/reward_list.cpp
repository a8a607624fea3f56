// The page of most activities: a list of goals with rewards, of exchanges, or of goods.
#include <algorithm>

#include "base/screen.h"
#include "screens/dialogs.h"
#include "screens/kit/activity_hub.h"
#include "screens/kit/activity_rows.h"
#include "screens/shop.h"

namespace {

// Serves many activity types with one page: a list of offers, a note on the hero's progress and,
// for some types, a button to another page. The record's type selects all three, through the line
// class in draw(), the switch in noteFor() and the table `ways`. GoalLine in turn switches on the
// type of its cell for the progress text and the captions. A new type has to be hosted at the end
// of the file, and needs a case or an entry elsewhere only where it differs from the plain list.
constexpr Ink white{20, COLOR_RICH::White}, green{20, COLOR_RICH::Green}, red{20, COLOR_RICH::Red};

using namespace PageType;

bool isOneOf(int type, std::initializer_list<int> types) { return std::ranges::count(types, type) > 0; }

std::string progress(std::int64_t value, std::int64_t goal) {
  // Caps the value at the goal, so 120 of 100 reads "100/100".
  return std::to_string(std::min(value, goal)) + "/" + std::to_string(goal);
}

class GoalLine : public RewardLine {
 public:
  void draw(const ActivityCellRecord& cell) override {
    // Comes first, since the rest only hides slots and adds to what the base class has drawn.
    RewardLine::draw(cell);
    const int type = pageTypeOf(cell.mainid);
    if (isOneOf(type, {treasureHunts, firstRecharge})) hide({"slot4", "slot5"});
    const TableRow row = cell.row();
    const std::int64_t goal = row["关键字1|key1"];
    const int limit = row["次数限制|limitNum"];
    // Puts the goal on both sides, so a line that is reached or claimed shows it in full, whatever
    // counter the cell now carries.
    const std::string whole = green("（" + progress(goal, goal) + "）");
    const bool reached = cell.can || cell.get;
    switch (type) {
      case rechargeGoals:
      case daysRecharged:
      case channelRecharge: add(reached ? whole : red(" （" + progress(cell.dbindexvalue, goal) + "）")); break;
      // Takes its progress from `value`, whereas the three types above take it from
      // `dbindexvalue`.
      case rechargedOnceForAll: add(reached ? whole : red("(" + progress(cell.value, goal) + ")")); break;
      case towerClimb:
      case bossesKilled:
      case badgeExchange:
        add(markup(22, COLOR_RICH::White, " 限领：" + std::to_string(cell.timesLeft()) + "/" + std::to_string(limit)));
        break;
      case dungeonGoals:
      case dailyGoals:
      case giftsForAll:
      case beastFight: add(green("(" + progress(cell.value, goal) + ")")); break;
      case spentDaily:
        // A limit of 1 isn't mentioned; with 3 the line ends in " 限领3次".
        if (limit > 1) add(white(" 限领") + green(limit) + white("次"));
        break;
      // Returns from the whole method, not just the switch, so the captions below aren't set for
      // this type.
      case openingRecharged: return tellSteps(cell, COLOR_RICH::PaleGold, cell.get ? COLOR_RICH::Red : COLOR_RICH::Green);
    }
    if (type == badgeExchange) caption("兑 换", "已兑换");
    else if (type == rechargedOnce && cell.value > 0) caption("领 取(" + std::to_string(cell.value) + ")", "已领取");
    else caption("领 取", "已领取");
  }
};

// The button on the banner of some activities, and the page that it opens.
struct Way {
  int type;
  const char* caption;
  NodeRef (*open)();
};
// Types without an entry have no button: wayOf() returns null for them, and draw() then hides
// "go".
constexpr Way ways[] = {{daysRecharged, "立即充值", UI_payMain},
                        {rechargedOnce, "立即充值", UI_payMain},
                        {firstRecharge, "立即充值", UI_payMain},
                        {treasureHunts, "前往寻宝", [] { return UI_shopMain(treasureHunt); }}};

class RewardList : public ActivityPage {
 public:
  RewardList() : ActivityPage("特惠活动6") {
    widget<List>("rows")->showBar(false);
    onTap("go", [this] {
      // Looks the type up at the time of the tap, because one page object can show activities of
      // different types in turn.
      if (const Way* const way = wayOf(record().pageType())) leave(way->open());
    });
  }

  void draw(const ActivityDetailRecord& record) override {
    const int type = record.pageType();
    const std::vector<ActivityCellRecord> offers = cells();
    // These types trade items for items, so they get ExchangeLine. They need no case in GoalLine,
    // which never sees their cells.
    if (isOneOf(type, {collectedWords, bossCrystals, chaosExchange})) list("rows").renew<ExchangeLine>(offers, {.gap = 8});
    else list("rows").renew<GoalLine>(offers, {.gap = 8});
    const Way* const way = wayOf(type);
    showIf(way, "go");
    write("go text", way ? way->caption : "");
    write("note", noteFor(record, offers), Align::right);
    // True at each draw during the last 24 hours (86,400 seconds); warn() itself makes sure that
    // only the first one is shown.
    if (type == bossCrystals && record.secondsLeft() < 24 * 60 * 60) warn();
  }

 private:
  static const Way* wayOf(int type) {
    const Way* const way = std::ranges::find(ways, type, &Way::type);
    // Turns the end iterator into null, as it points past the table and must not be dereferenced.
    return way == std::end(ways) ? nullptr : way;
  }

  static std::string noteFor(const ActivityDetailRecord& record, const std::vector<ActivityCellRecord>& offers) {
    const auto count = [](const char* words, std::int64_t number, const char* unit = "") {
      return white(words) + green(std::to_string(number) + unit);
    };
    // The hero's totals are read from the last offer. An empty list gets a default record instead,
    // since back() needs at least one element.
    const ActivityCellRecord last = offers.empty() ? ActivityCellRecord() : offers.back();
    switch (record.pageType()) {
      case towerClimb: return count("已爬层数：", last.value);
      case bossesKilled: return count("已击杀BOSS：", last.value);
      case firstRecharge: return count("今日首充人数：", last.oavalue, "人");
      case openingSpent: return count("已消费金额：", record.dbindexvalue, "元宝");
      case openingRecharged: return count("已充值金额：", record.dbindexvalue, "元宝");
      case treasureHunts: return white("已累计寻宝:" + std::to_string(last.value) + "次");
      case spentDaily: return count("当日已消费元宝：", record.dbindexvalue) + "\n" + count("当日已充值元宝：", record.dayYB);
      case bossCrystals: {
        // The crystals are counted in the first offer whose key3 is set, which needn't be the last
        // one; without such an offer the note says 0.
        const auto priced = std::ranges::find_if(
            offers, [](const ActivityCellRecord& cell) { return static_cast<bool>(cell.row()["关键字3|key3"]); });
        return green("我的结晶：" + std::to_string(priced == offers.end() ? 0 : priced->dbindexvalue));
      }
      default: return "";
    }
  }

  static void warn() {
    static bool warned = false;  // the player is warned once until the client ends
    // Sets the flag and reads its old value in one step. Being static, it outlives the page, so
    // closing and reopening it doesn't repeat the warning.
    if (std::exchange(warned, true)) return;
    PushUI(UI_CommonTipBox3(white("BOSS结晶即将过期，请注意及时兑换使用！"), {.offsetY = -165}));
  }
};

HostedPage<RewardList> page{{recharged,     daysLoggedIn,        spent,         loginRewards,       rechargeGoals,
                             daysRecharged, collectedWords,      rechargedOnce, firstRechargeDaily, towerClimb,
                             bossesKilled,  firstRecharge,       openingSpent,  openingRecharged,   treasureHunts,
                             dungeonGoals,  dailyGoals,          giftsForAll,   badgeExchange,      beastFight,
                             bossCrystals,  rechargedOnceForAll, chaosExchange, spentDaily}};

// Rewards for recharging, in the hub for players of one sales channel.
struct Activity_KELO_RechargeRwd : RewardList {};
// channelRecharge is hosted only here, and only for the channel's menu. The derived struct adds
// nothing but gives this page a type of its own, apart from the RewardList above.
HostedPage<Activity_KELO_RechargeRwd> channelPage{
    {channelRecharge}, {ActivityMenu::KELOWelfare}, {.time = "", .words = "活动说明："}};

}  // namespace
