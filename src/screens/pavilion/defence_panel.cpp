// The panel beside the world during the pavilion defence: the pavilion's health, the wave, its reward and the time.
#include <algorithm>
#include <cmath>

#include "base/screen.h"
#include "engine/sound.h"
#include "screens/kit/big_digits.h"
#include "screens/kit/countdown.h"
#include "screens/kit/map_panel.h"
#include "screens/kit/reward_row.h"
#include "screens/kit/steps.h"
#include "state/pavilion.h"

namespace {

using namespace COLOR_RICH;
constexpr Ink green{20, Green}, red{20, Red};

// From this wave on, the announcement is a sound instead of words; the flashing sign belongs to
// exactly this wave.
constexpr int wavesBeforeBoss = 2;

std::string gold(const std::string& words) { return markup(20, PaleGold, words); }

// Draws the shared defence state on each defenceChanged. The health bar runs behind it in small
// steps, and the announcement of a wave has timers of its own.
class DefendMapUI : public MapPanel {
 public:
  DefendMapUI()
      : MapPanel({.layout = "守卫剑阁2",
                  .leave = Tag("leave"),
                  .question = markup(24, Red, "是否确定离开？"),
                  .fold = Tag("fold"),
                  .folds = Tag("panel"),
                  .foldSeconds = 0.1f,
                  .fights = true}) {
    // The sign stays invisible until announce() flashes it.
    widget("warning")->setOpacity(0);
    listen(defenceChanged, [this] { update(); });
    announceWaves([this](int seconds) { announce(seconds); });
    update();
  }

  void update() override {
    const Defence& now = *defence;
    write("health text", markup(20, Yellow, "剑阁血量" + std::to_string(now.flaghpnow) + "/" + std::to_string(now.flaghpmax)));
    // On the first update the bar jumps to the current health instead of starting from empty.
    if (drawn == 0) {
      drawn = static_cast<double>(now.flaghpnow);
      drawHealth();
    }
    // A running animation isn't started again: drain() reads the target anew at every step, so it
    // follows a change by itself.
    if (!draining.running()) draining = inSteps(oneFrame, [this] { return drain(); });
    write("wave", gold("波数：") + green(std::to_string(now.wave) + "/" + std::to_string(now.wavemax) + "   ") +
                      (now.prizegot ? green("(今日已获取)") : red("(今日未获取)")));
    write("reward", gold("本波奖励："));
    std::vector<Reward> rewards;
    for (const Drop& reward : rewardsOfWave(now.difficulty, now.wave)) rewards.push_back({reward.itemid, reward.itemcount});
    g_InitItemCell(*this, {.slots = {Tag("reward1"), Tag("reward2")}, .scale = 0.8f}, rewards);
    write("monsters", gold("剩余怪物：" + std::to_string(now.monsters)));
    // An end that has passed starts no countdown.
    if (now.endsAt > runTime())
      showTime(Tag("time"), now.endsAt - runTime(),
               [](double left) { return gold("剩余时间：" + formatTime(std::floor(left))); });
  }

 private:
  // The maximum counts as at least 1, so that the division works before any health is known.
  void drawHealth() const {
    const Ref<Image> bar = widget<Image>("health");
    const double whole = static_cast<double>(std::max<std::int64_t>(defence->flaghpmax, 1));
    bar->showLeft(bar->size().width * static_cast<float>(std::clamp(drawn / whole, 0., 1.)));
  }
  // Moves the bar a fifth of the way to a lower health. A higher health is shown at once.
  bool drain() {
    const auto target = static_cast<double>(defence->flaghpnow);
    // From 1000 towards 900 the bar goes to 980, then 964. Each step takes at least 1, so that it
    // arrives, and the outer max stops it at the target. The same max lifts the bar at once when
    // the target is higher.
    drawn = std::max(drawn - std::max(0.2 * (drawn - target), 1.), target);
    drawHealth();
    // The animation goes on for as long as this is true.
    return drawn != target;
  }

  void announce(int seconds) {
    // Kept for the whole countdown, so that the sign still goes by the announced wave if the state
    // changes meanwhile.
    const int wave = defence->wave;
    if (wave < wavesBeforeBoss)
      write("words", markup(26, Yellow, "第" + std::to_string(wave + 1) + "波怪物即将刷新，请做好战斗准备！"));
    else playEffect("res/sound/BOSSlaixi.wav");
    digits = countBigDigits(root(), seconds);
    const auto warn = [this, wave](int) {
      if (wave != wavesBeforeBoss) return;
      const NodeRef sign = widget("warning");
      // A flash may still be running from the call before, so its actions, size and opacity are
      // reset before the next.
      sign->stopActions();
      sign->setScale(1);
      sign->setOpacity(255);
      sign->run(together({scaleTo(1, 1.5f), fadeOut(1)}));
    };
    // The words are cleared when the countdown ends.
    warnings = countDown(seconds, warn, [this] { write("words", ""); });
  }

  double drawn = 0;  // the health that the bar shows
  Timer draining, digits, warnings;
};

// This function fills the shared state with fixed values before it opens the panel, whereas the
// one given to the place below opens it on the state as it stands.
Slot<DefendMapUI> panel{[] {
  *defence = {true, 86'400, 100'000, 3, 10, false, 7, runTime() + 512};
  return panel.open();
}};
// Ties the panel to defence->inside, which is looked at again on defenceChanged; the last function
// resets it.
PanelPlace place{panel, [] { return defence->inside; }, [] { return panel.open(); }, defenceChanged,
                 [] { defence->inside = false; }};

}  // namespace
