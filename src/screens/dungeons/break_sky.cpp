// The panel inside a stage of break-sky.
#include "state/break_sky.h"
#include "base/screen.h"
#include "screens/kit/item_icon.h"
#include "screens/kit/map_panel.h"
#include "screens/kit/reward_row.h"
#include "state/dungeons.h"

namespace {

// Shows the reward and the time limit of the present stage, and offers the way out after a
// victory. The constructor writes what stays fixed while the panel is open; update() runs at its
// end and again on breakSkyChanged, and looks only at the victory.
class BreakSky_Inside : public MapPanel {
 public:
  BreakSky_Inside() : MapPanel({.layout = "闯天关", .leave = Tag("leave"), .fights = true}) {
    constexpr int wholeItems = 5;  // the only stage that shows a number of items, not the chance to get one
    const int stage = g_getBreakSkyIndex();
    const TableRow row = mydb_chuangtianguan_tbl[stage];
    if (!row) return;
    const std::vector<Reward> rewards = readRewards(row["展示道具"], ":");
    const bool usedUp = g_GetCTGBossFBTimes(stage) >= row["限制次数"];
    if (!rewards.empty()) {
      const double count = rewards[0].count.value_or(0);
      CItemIcon& icon = iconIn(widget("reward"), 0.7f);
      icon.setItemData(rewards[0].itemId);
      // Outside stage 5 the count is in hundredths of a percent: 2500 shows as 25%, and a missing
      // count as 0%.
      icon.setNumber(usedUp ? "" : stage == wholeItems ? numberText(count) : numberText(count / 100) + "%");
    }
    showIf(usedUp, "used up");
    showTime(Tag("time"), mydb_instanceinfo_tbl[row["副本"]]["副本时间|TimeLong"] / 1000);
    listen(breakSkyChanged, [this] { update(); });
    update();
  }

  void update() override {
    // breakSkyChanged may come again after the victory; won keeps the offer from being repeated.
    if (breakSky->won && !std::exchange(won, true)) offerToLeave();
  }

 private:
  bool won = false;
};

Slot<BreakSky_Inside> panel{[] {
  breakSky->stage = 2;
  return panel.open();
}};

PanelPlace place{panel, g_getBreakSkyIndex, [] { return panel.open(); }, breakSkyChanged, [] { breakSky->stage = 0; }};

}  // namespace
