// Most activities are a list of goals with rewards, or of things to exchange.
#include <algorithm>

#include "base/screen.h"
#include "screens/dialogs.h"
#include "screens/kit/activity_hub.h"
#include "screens/kit/activity_rows.h"
#include "screens/shop.h"

namespace {

// Page types that differ from a plain list.
enum Type {
  recharged = 69,
  rechargedDaily = 70,
  collectedWords = 72,
  rechargedOnce = 73,
  towerClimb = 76,
  bosses = 77,
  dungeonGoals = 122,
  dailyGoals = 124,
  gifts = 128,
  badges = 132,
  beastFight = 165,
  crystals = 167,
  rechargedOnceForAll = 171,
  chaos = 175
};

bool isOneOf(int type, std::initializer_list<int> types) { return std::ranges::count(types, type) > 0; }

std::string progress(std::int64_t value, std::int64_t goal) {
  return std::to_string(std::min(value, goal)) + "/" + std::to_string(goal);
}

class GoalLine : public RewardLine {
 public:
  void draw(const ActivityCellRecord& cell) override {
    RewardLine::draw(cell);
    const int type = pageTypeOf(cell.mainid);
    const TableRow row = cell.row();
    const std::int64_t goal = row["关键字1|key1"];
    const bool reached = cell.can || cell.get;
    if (isOneOf(type, {recharged, rechargedDaily, rechargedOnceForAll})) {
      const std::int64_t value = type == rechargedOnceForAll ? cell.value : cell.dbindexvalue;
      add(markup(20, reached ? COLOR_RICH::Green : COLOR_RICH::Red,
                 "（" + progress(reached ? goal : value, goal) + "）"));
    }
    if (isOneOf(type, {towerClimb, bosses, badges})) {
      const int limit = row["次数限制|limitNum"];
      add(markup(20, COLOR_RICH::White,
                 " 限领：" + std::to_string(limit - cell.nAwardedTime) + "/" + std::to_string(limit)));
    }
    if (isOneOf(type, {dungeonGoals, dailyGoals, gifts, beastFight}))
      add(markup(20, COLOR_RICH::Green, "（" + progress(cell.value, goal) + "）"));
    if (type == badges)
      caption("兑 换", "已兑换");
    else if (type == rechargedOnce && cell.value > 0)
      caption("领 取(" + std::to_string(cell.value) + ")", "已领取");
    else
      caption("领 取", "已领取");
  }
};

class RewardList : public ActivityPage {
 public:
  RewardList() : ActivityPage("特惠活动6") {
    widget<List>(rows)->showBar(false);
    onTap(pay, [this] { leave(UI_payMain()); });
  }

  void draw(const ActivityDetailRecord& record) override {
    const int type = record.pageType();
    const std::vector<ActivityCellRecord> offers = cells();
    if (isOneOf(type, {collectedWords, crystals, chaos}))
      list(rows).renew<ExchangeLine>(offers, {.gap = 8});
    else
      list(rows).renew<GoalLine>(offers, {.gap = 8});
    showIf(isOneOf(type, {rechargedDaily, rechargedOnce}), pay);
    write(note, noteFor(type, offers), Align::right);
    if (type == crystals && record.secondsLeft() < 24 * 60 * 60) warn();
  }

 private:
  static std::string noteFor(int type, const std::vector<ActivityCellRecord>& offers) {
    const auto count = [](const char* words, std::int64_t number) {
      return markup(20, COLOR_RICH::White, words) + markup(20, COLOR_RICH::Green, std::to_string(number));
    };
    const std::int64_t value = offers.empty() ? 0 : offers.back().value;
    if (type == towerClimb) return count("已爬层数：", value);
    if (type == bosses) return count("已击杀BOSS：", value);
    if (type != crystals) return "";
    const auto priced = std::ranges::find_if(
        offers, [](const ActivityCellRecord& cell) { return static_cast<bool>(cell.row()["关键字3|key3"]); });
    return count("我的结晶：", priced == offers.end() ? 0 : priced->dbindexvalue);
  }

  static void warn() {
    static bool warned = false;  // once in a run of the client
    if (std::exchange(warned, true)) return;
    PushUI(UI_CommonTipBox3(markup(20, COLOR_RICH::White, "BOSS结晶即将过期，请注意及时兑换使用！"),
                            {.offsetY = -165}));
  }

  static constexpr int rows = 2, pay = 3, note = 4;
};

HostedPage<RewardList> page{{56, 57, 63, 64, 69, 70, 72, 73, 75, 76, 77, 122, 124, 128, 132, 165, 167, 171, 175}};

}  // namespace
