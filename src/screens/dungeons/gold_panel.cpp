// The panel inside the gold dungeon: the gold that the hero has gained, his grade, and the opponents that are left.
#include <algorithm>

#include "base/debug_switches.h"
#include "base/screen.h"
#include "engine/action.h"
#include "screens/kit/map_panel.h"
#include "screens/kit/rolling_number.h"
#include "screens/kit/word_art.h"
#include "screens/start.h"
#include "state/daily_dungeons.h"
#include "state/items.h"
#include "state/known_items.h"

namespace {

constexpr Ink white{22, COLOR_RICH::White}, brightGold{22, COLOR_RICH::BGold}, green{22, COLOR_RICH::Green};

constexpr Tag leaveButton = "leave", timeLine = "time";

// An opponent that the panel counts, and the widget for the number.
struct Opponent {
  Tag text;
  int monster;
  const char* name;
};
constexpr Opponent opponents[] = {
    {"opponents0", 805101, "战士:"}, {"opponents1", 805102, "法师:"}, {"opponents2", 805103, "道士:"}};

class GoldFBInside : public MapPanel {
 public:
  GoldFBInside() : MapPanel({.layout = "金币副本1", .leave = leaveButton, .fights = true}) {
    NO_BLOOD = true;
    listen(dailyRunChanged, [this] { update(); });
    hide({"hint"});
    write("gained", inDigits(widget("gained"))(0));
    // Looks twice a second whether the loading screen is gone; true keeps the timer going and
    // false ends it. The five seconds before the hint therefore start only when loading is over.
    every(0.5, [this] {
      if (GetVisibleUI_Loading()) return true;
      after(5, [this] { showHint(); });
      return false;
    });
    update();
  }

  void update() override {
    using namespace COLOR_RICH;
    const DailyRun& run = *dailyRun;
    write("grade", white("当前评分：") + green(goldGrade(run.prizeungot)) + brightGold("(最高SSS)"));
    write("gained caption", white("已获取" + itemName(run.prizetype) + "："));
    // std::exchange stores the new amount and hands back the old one, so a change elsewhere in the
    // run doesn't restart the rolling. The first 7 rolls up from 0; while nothing is gained, the 0
    // written by the constructor stays.
    if (const std::int64_t before = std::exchange(shown, run.prizeungot); before != shown)
      rolling = rollNumber(widget<Label>("gained"), before, shown, {}, inDigits(widget("gained")));
    // Counts by id: the monsters {805101, 805101, 805102, 805103} give 2, 1 and 1. An opponent
    // whose id is no longer in the list shows 0.
    for (const auto& [text, monster, name] : opponents)
      write(text, markup(20, White, name) + markup(20, Green, std::ranges::count(run.monsters, monster)));
    showTime(timeLine, run.lefttime(), [](double left) { return white("剩余时间：") + green(formatTime(left)); });
  }

 private:
  void closed() override {
    MapPanel::closed();
    // The constructor switched this global on, so closing must switch it off, or it would outlast
    // the panel.
    NO_BLOOD = false;
  }

  void showHint() const {
    const NodeRef picture = widget("hint");
    picture->setVisible(true);
    picture->setScale(3);
    picture->run(sequence({scaleTo(0.1f, 1), wait(5), call([picture] { picture->setVisible(false); })}));
  }

  std::int64_t shown = 0;
  Timer rolling;
};

// The run is filled in before the panel opens, because the constructor already reads it through
// update().
Slot<GoldFBInside> panel{[] {
  *dailyRun = {.dailyKind = DTT_GOLD,
               .prizetype = items::trueQiPill,
               .nowwave = 7,
               .maxwave = 15,
               .prizeungot = 7,
               .monsters = {805101, 805101, 805102, 805103},
               .endsAt = runTime() + 95};
  return panel.open();
}};

// The last function sets dailyKind to 0, which makes the condition before it false, so the panel
// no longer has a place.
PanelPlace place{panel, [] { return dailyRun->dailyKind == DTT_GOLD; }, [] { return panel.open(); }, dailyRunChanged,
                 [] { dailyRun->dailyKind = 0; }};

}  // namespace
