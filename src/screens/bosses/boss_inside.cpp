// The panel at the left edge on the map of a field boss or a personal boss.
#include <algorithm>
#include <limits>

#include "base/screen.h"
#include "screens/bosses.h"
#include "screens/bosses/map_panels.h"
#include "screens/kit/item_icon.h"
#include "screens/kit/map_panel.h"
#include "screens/kit/monster_model.h"
#include "state/boss_map.h"
#include "state/fighting.h"

namespace {

using namespace COLOR_RICH;

std::string instanceTime(double seconds) { return markup(20, Red, "副本倒计时:" + formatTime(seconds)); }

class DropCell : public Row<int> {
 public:
  DropCell() : Row("BOSS功能3.5") {}
  void draw(const int& item) override { iconIn(root(), 0.7f).setItemData(item); }
};

// One panel for two kinds of boss. For a personal boss it offers to leave, counts down to the end
// and watches for the victory; otherwise it shows the minutes until the boss returns, or that he
// is there.
class BossInside : public MapPanel {
 public:
  explicit BossInside(const BossMap& map)
      : MapPanel({.layout = "BOSS功能3",
                  .leave = Tag("leave"),
                  .question = markup(20, Red, "是否确定离开?"),
                  .fights = map.kind == personalBoss}),
        boss(map.boss),
        kind(map.kind) {
    const TableRow row = mydb_boss_tbl[boss];
    write("name", markup(20, PaleGold, "名称:") + markup(20, Purple, shownName(row["BOSS名称|BossName"])));
    write("level", markup(20, PaleGold, "等级:") + markup(20, Orange, row["BOSS等级|BossLevel"]));
    write("life", markup(20, PaleGold, "生命:") + markup(20, Orange, row["BOSS生命值|BossLife"]));
    picture("head", headIcon(row["BOSS头像|BossHead"]));
    onTap("tips", [this] { PushUI(UI_BossTips(boss)); });
    std::vector<int> items;
    for (const Cell item : Split(row["特殊掉落|SpecialDrop"], "-"))
      if (item) items.push_back(item);
    list("drops").show<DropCell>(items, {.gap = 4, .perLine = 4});
    list("drops")->showBar(false);

    const bool isPersonal = kind == personalBoss;
    showIf(isPersonal, "leave");
    listen(bossesChanged, [this] { update(); });
    if (isPersonal) {
      // endsAt is a moment on the clock of runTime(), so the difference is the time that remains.
      if (map.endsAt > 0) showTime(Tag("time"), map.endsAt - runTime(), instanceTime);
      // Automatic fighting that is already on is set again with this boss as its target; if it is
      // off, it stays off.
      if (autoFight->on) setAutoFight(true, row["怪物ID|dwMonsterID"]);
    } else {
      g_getBossStateData();
    }
    update();
  }

  void update() override {
    const BossState* state = bossState(boss);
    const double left = state ? std::max(state->dwTime(), 0.) : 0;
    const bool waits = left > 0;
    // When the boss is slain, the time until it appears jumps up. Before that it may not have reached 0, as clocks differ.
    if (kind == personalBoss) {
      // The exchange stores the new time and returns the old one for the comparison. A change from
      // 0.4 to 30 counts as a victory; one from 5 to 5.5 doesn't, as the rise has to exceed 1
      // second.
      if (left > std::exchange(secondsLeft, left) + 1) tellVictory();
      return;
    }
    write("time", waits ? markup(20, Red, std::to_string(state->minutes()) + "分钟后刷新") : "");
    // While the state is unknown `left` is 0 too, so the state has to be tested as well.
    showIf(state && !waits, "there");
  }

 private:
  // Announces the victory. The hero picks up the loot before automatic fighting ends.
  void tellVictory() {
    offerToLeave();
    constexpr double spoilsCome = 3;
    every(spoilsCome, [] {
      // While G_PickUpItem() returns true the timer goes on; the first false ends both the
      // fighting and the timer.
      const bool isDone = !G_PickUpItem();
      if (isDone) setAutoFight(false);
      return !isDone;
    });
  }

  const int boss, kind;
  // Starts at infinity so that the first update can't look like a jump.
  double secondsLeft = std::numeric_limits<double>::infinity();  // until the boss appears
};

constexpr BossMap sample{fieldBoss, 30303};
Slot<BossInside> panel{[] { return panel.open(sample); }};

}  // namespace

const BossPanel bossInside{panel, [](const BossMap& map) { return panel.open(map); }};
