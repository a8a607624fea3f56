// Exchanges fragments of prizes for the prizes.
#include <algorithm>

#include "base/screen.h"
#include "screens/animal_chess/chess.h"
#include "screens/kit/activity_rows.h"
#include "screens/kit/item_icon.h"
#include "screens/kit/lone_activity.h"
#include "screens/kit/slots.h"
#include "screens/kit/tabs.h"

namespace {

constexpr int ofServer = 65, ofPlayer = 2;  // "类型|conditionType": for whom a limit counts
// The position in this array is also the number of the tab: 0 lists the offers limited per server,
// 1 those limited per player. The labels of the tabs and chosenTab rely on this order.
constexpr int conditions[] = {ofServer, ofPlayer};

int conditionOf(const ActivityCellRecord& cell) { return cell.row()["类型|conditionType"]; }

class ExchangeRow : public Row<ActivityCellRecord> {
 public:
  ExchangeRow() : Row("斗兽棋2") {
    onTap("exchange", [this] { claim(entry()); });
  }
  void draw(const ActivityCellRecord& cell) override {
    const bool server = conditionOf(cell) == ofServer;
    const std::int64_t limit = cell.row()["次数限制|limitNum"], used = server ? cell.oavalue : cell.nAwardedTime;
    // With a limit of 3 and 5 used, 0 is left rather than -2.
    const std::int64_t left = std::max<std::int64_t>(0, limit - used);  // the operator may have lowered the limit
    write("left", (server ? "单服剩余" : "个人剩余") + std::to_string(left) + "次");
    // Either a finished claim or an exhausted limit puts the stamp in place of the button. The dot
    // then stays off even if cell.can is still true.
    const bool done = cell.get || left <= 0;
    showIf(!done, "exchange");
    showIf(done, "stamp");
    showIf(!done && cell.can, "dot");
    grey("exchange", !cell.can);
    write("exchange text", cell.can ? "领 取" : "材料不足");
    g_InitItemCell(*this, {.slots = inRow("piece0", 10), .scale = 0.7f}, readRewards(cell.row()["所需物品|needItem"], ":"));
    const std::vector<Reward> rewards = rewardsOf(cell);
    if (!rewards.empty()) iconIn(widget("reward"), 0.7f).setItemData(rewards[0].itemId, rewards[0].count);
  }
};

// Empty until the first draw picks a tab. Later pages start with the remembered one.
std::optional<int> chosenTab;  // kept until the client ends

class Activity_DouShou_Exchange : public LoneActivity {
 public:
  Activity_DouShou_Exchange()
      : LoneActivity("斗兽棋1", {.pageType = PageType::animalChessExchange,
                                 .menu = ActivityMenu::DouShou,
                                 .closing = 23700,
                                 .sound = Sound::none,
                                 .follows = Means::all}) {
    // By now tabs has been built, which draw() needs. The constructor of the base class runs
    // before that.
    showKnown();
  }

  void draw(const ActivityDetailRecord&) override {
    const std::vector<ActivityCellRecord> cells = this->cells();
    const auto canClaim = [](const ActivityCellRecord& cell) { return cell.can && !cell.get; };
    if (!chosenTab) {
      const auto first = std::ranges::find_if(cells, canClaim);
      // The comparison gives 1 for an offer limited per player and 0 for one limited per server.
      // If nothing can be claimed it also gives 0, and end() isn't dereferenced.
      chosenTab = first != cells.end() && conditionOf(*first) == ofPlayer;
      tabs.choose(*chosenTab);
    }
    // The dots count all offers, not just those in view, so the other tab can show that it has
    // something to claim.
    for (int tab = 0; tab < std::ssize(conditions); ++tab)
      tabs.dot(tab, std::ranges::any_of(cells, [&](const ActivityCellRecord& cell) {
                 return canClaim(cell) && conditionOf(cell) == conditions[tab];
               }));
    std::vector<ActivityCellRecord> shown;
    for (const ActivityCellRecord& cell : cells)
      if (conditionOf(cell) == conditions[tabs.chosen()]) shown.push_back(cell);
    list("offers").renew<ExchangeRow>(std::move(shown), {.gap = 5});
  }

 private:
  Tabs tabs{*this,
            "tabs",
            {"单服兑换", "个人兑换"},
            [this](int tab) {
              // Stored before the redraw, so that draw() finds a choice and doesn't pick a tab
              // itself.
              chosenTab = tab;
              list("offers")->toStart();
              update();
            },
            chosenTab.value_or(0)};
};

Slot<Activity_DouShou_Exchange> page;

}  // namespace

NodeRef UI_Activity_DouShou_Exchange() { return page.open(); }
