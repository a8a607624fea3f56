// A common page for all features that consist only of levels.
#include "state/powers.h"

#include "base/red_dots.h"
#include "base/screen_stack.h"
#include "engine/image.h"
#include "screens/companions.h"
#include "screens/cultivation.h"
#include "screens/kit/growth_page.h"
#include "screens/kit/level_beads.h"
#include "state/companions.h"
#include "state/function_gate.h"

namespace {

constexpr int stageLevels = 10;

// Only wings can also be trained.
bool canTrain(const Power& power) { return power.growing.rules.function == features::wings && training.canGrow(ofWings); }

// One class serves all powers; the Power given to the constructor decides title, icon and rules.
// The button's function keeps a reference to it, so the Power must outlive the page.
class PowerPage : public GrowthPage {
 public:
  explicit PowerPage(const Power& power)
      : GrowthPage(power.growing,
                   {"战力培养", "close", "growth", "art", "features", {.act = "提升", .full = "已提升至最高级"}, Sound::close},
                   [&power] { raisePower(power.growing.rules.function); }) {
    write("title", power.name);
    widget<Image>("icon")->wear(power.icon);
    showIf(power.growing.rules.function == features::wings, "train");
    onTap("train", [] { PushUI(UI_AttrTrain(ofWings)); });
    // Training is a feature of its own, so its growth has to be heard here too, or the dot on the
    // train button would go stale.
    listen(hasGrown, [this](FunctionId function, int) {
      if (function == training.rules.function) update();
    });
    update();
  }

 private:
  void closed() override { CloseUI_AttrTrain(); }

  void drawArt() override {
    const int level = feature.level();
    // A completed stage shows as full and not as empty: level 13 lights 3 beads, level 20 lights
    // 10, and level 0 none.
    showBeads(widget("art"), stageLevels, level > 0 && level % stageLevels == 0 ? stageLevels : level % stageLevels);
    write("level", level ? feature.name() : "尚未修炼");
    showIf(training.canGrow(ofWings), "train dot");
  }
};

Slot<PowerPage> page{[] { return page.open(powers().front()); }};

// The value itself is of no interest: initializing it runs the loop once at program start, which
// registers the openers and red dots.
const bool known = [] {
  for (const Power& power : powers()) {
    // A power without a function number gets no opener, but still its red dot below.
    if (const FunctionId function = power.growing.rules.function; function > 0)
      FunctionOpener(function, [&power] { return page.open(power); });
    RedDot(power.redDot, [&power] { return power.growing.canGrow() || canTrain(power); });  // asked by the menu
  }
  return true;
}();

}  // namespace

NodeRef UI_xinfa_Main() { return page.open(powerOf(features::heartMethod)); }
NodeRef UI_WingMain() { return page.open(powerOf(features::wings)); }
NodeRef UI_SevenSoul_Main() { return page.open(powerOf(features::sevenSouls)); }
NodeRef UI_SoulCircle() { return page.open(powerOf(features::soulCircle)); }
