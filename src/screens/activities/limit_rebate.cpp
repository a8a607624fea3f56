// Rewards that the hero earns each time he has recharged a certain number of ingots. Each activity of the group has a tab.
#include <algorithm>
#include <map>
#include <memory>
#include <utility>

#include "base/screen.h"
#include "screens/kit/activity_hub.h"
#include "screens/kit/activity_rows.h"
#include "screens/kit/slots.h"
#include "screens/kit/tabs.h"

namespace {

// Shows a group of recharge activities as tabs, with one StepLine for each reward of the chosen
// tab. Each draw of the page sorts the cells into `groups` by tab key, rebuilds the tabs if their
// number has changed, and then lets fill() list the chosen group. Turning a tab only calls fill()
// again, so it works on the cells of the last draw.
class StepLine : public RewardLine {
 public:
  void draw(const ActivityCellRecord& cell) override {
    const TableRow row = cell.row();
    showClaim(*this, {}, cell);
    g_InitItemCell(*this, {.slots = inRow("slot1", 6), .scale = 0.8f}, {{row["关键字2|key2"], row["关键字3|key3"].number()}});
    write("text", markup(20, COLOR_RICH::White, "每累计充值") + markup(20, COLOR_RICH::Green, row["关键字1|key1"] + "元宝"));
    tellSteps(cell, COLOR_RICH::White, COLOR_RICH::Green);
  }
};

class LimitRebate : public ActivityPage {
 public:
  LimitRebate() : ActivityPage("精彩活动39") { widget<List>("rows")->showBar(false); }

  void draw(const ActivityDetailRecord& record) override {
    // Empties `groups` but keeps the old count, which decides below whether the tabs are rebuilt.
    // After an answer without cells the count is 0, so the next answer with cells builds them
    // anew.
    const std::size_t before = std::exchange(groups, {}).size();
    for (ActivityCellRecord& cell : cells()) groups[cell.row()["文字2|text2"]].push_back(std::move(cell));
    write("recharged",
          markup(20, COLOR_RICH::White, "已充值金额：") +
              markup(20, COLOR_RICH::Green, std::to_string(record.dbindexvalue) + "元宝"),
          Align::right);
    if (groups.empty()) return list("rows").clear();

    // `best` ends up as the last tab with a reward to claim, since each later one overwrites it:
    // with dots on tabs 1 and 2 of 0 to 2, it is 2. Without dots it stays 0.
    int best = 0, place = 0;
    std::vector<std::string_view> names;
    std::vector<bool> dots;
    for (const auto& [key, cells] : groups) {
      names.push_back(cells[0].row()["文字1|text1"]);
      dots.push_back(std::ranges::any_of(cells, [](const auto& cell) { return cell.can && !cell.get; }));
      if (dots.back()) best = place;
      ++place;
    }
    if (groups.size() != before) {  // the server has answered for another activity of the group
      const auto turn = [this](int) {
        list("rows")->toStart();
        fill();
      };
      tabs = std::make_unique<Tabs>(*this, Tag("tabs"), names, turn, best);
    }
    for (int i = 0; i < place; ++i) tabs->dot(i, dots[i]);
    fill();
  }

 private:
  void fill() const {
    // The tab number is a position in the map's key order, not a key. It is capped at the last
    // group; `groups` must not be empty here, which draw() ensures by returning early.
    const auto chosen = std::next(groups.begin(), std::min(tabs->chosen(), static_cast<int>(groups.size()) - 1));
    list("rows").renew<StepLine>(chosen->second, {.gap = 8});
  }

  std::map<int, std::vector<ActivityCellRecord>> groups;  // by tab
  std::unique_ptr<Tabs> tabs;
};

HostedPage<LimitRebate> page{{PageType::limitRebate}};

}  // namespace
