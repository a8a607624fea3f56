/*
 * Shows the mount with its stars, gear and suit, and leads on to its training. The page builds on
 * GearedPage and adds the row of stars, the model and the fragments for training. When a new grade
 * arrives, celebrate() starts a countdown, and step() subtracts the part of the growth that the
 * countdown still holds back, so the numbers climb to their new values. UI_Mounts() is the
 * entrance, and it refuses as long as the hero has no mount.
 */
#include "state/mounts.h"
#include "base/levels.h"
#include "base/red_dots.h"
#include "base/screen.h"
#include "engine/change.h"
#include "screens/companions.h"
#include "screens/companions/gear.h"
#include "screens/items.h"
#include "screens/kit/level_beads.h"
#include "screens/kit/monster_model.h"
#include "screens/kit/steps.h"
#include "screens/kit/word_art.h"
#include "state/features.h"
#include "state/function_gate.h"
#include "state/known_items.h"

namespace {

constexpr int tierStars = 10;
// The page's lacks() picks between these by the item that runs short: gold has its own, other
// items share the second. While a breakthrough is due, items other than gold give 0.
constexpr int goldShort = 320001, pillsShort = 320003;

// Rounds up, so that the tenth star still belongs to its tier: grades 1 to 10 give tier 1, and
// grade 11 gives tier 2.
int tierOf(int grade) { return (grade + tierStars - 1) / tierStars; }
// Runs from 1 to 10: grade 20 is in tier 2 and gives 20 - 10 = 10, grade 21 gives 1.
int starOf(int grade) { return grade - tierStars * (tierOf(grade) - 1); }

class Mounts : public GearedPage {
 public:
  Mounts()
      : GearedPage(
            mounts,
            {.layout = "坐骑",
             .gear = LocationType::MOUNT,
             .suit = "坐骑套装",
             .pill = "坐骑资质丹",
             .words = {.act = "坐骑进阶",
                       .full = "没有更高等级的坐骑了",
                       .hint = "主界面上下滑动屏幕可快速上下坐骑",
                       .lacks = [](int item) { return item == GRT_GOLD         ? goldShort
                                                      : mounts.breaksThrough() ? 0
                                                                               : pillsShort; }}},
            g_sendMsgUpdateMounts) {
    panel.widget("act")->tag = 5518;  // guides point at this tag
    onTap("train", [] { PushUI(UI_AttrTrain(ofMount)); });
    onTap("fragment icon", [] { PushUI(UI_BagItem_GainAll(items::bloodFragment)); });
    // Training is a feature of its own, but its level and its dot are drawn on this page, so its
    // growth calls for a redraw too.
    listen(hasGrown, [this](FunctionId function, int) {
      if (function == training.rules.function) update();
    });
    update();
  }

 private:
  void closed() override { CloseUI_AttrTrain(); }

  std::string nameOf(int grade) const override {
    return feature.rules.row(0, grade)["坐骑名称"] + " " + std::to_string(tierOf(grade)) + "阶" + std::to_string(starOf(grade)) +
           "星";
  }

  void writeName(Tag label) const override {
    const int grade = feature.level();
    writeDrawn(*this, label, nameOf(grade),
               {"zuoqi/" + std::to_string(tierOf(grade)) + "jie", "zuoqi/" + feature.rules.row(0, grade)["名称ID"]});
  }

  void drawArt() override {
    GearedPage::drawArt();
    const int grade = feature.level();
    showBeadRow(widget("stars"), tierStars, starOf(grade));
    const TableRow row = feature.rules.row(0, grade);
    if (const std::string model = row["面板展示资源ID"]; changeTo(shownModel, model)) {
      // The picture's path is passed along only if the row asks for it; an empty path leaves
      // showModel() with the model alone.
      const bool still = row["面板是否显示原画"] != 0;
      showModel(*widget("art"), "Role_Action/" + model + "/stand/A0", still ? "res/UIEditor/Ostrel/zuoqi/" + model + ".png" : "",
                1.25f, 0.64f);
    }
    write("fragments", std::to_string(heldOf(items::bloodFragment)));
    write("training level", markup(20, COLOR_RICH::Yellow, "Lv" + std::to_string(training.level(ofMount))));
    showIf(training.canGrow(ofMount), "train dot");
  }

  // Celebrates a new star. After a breakthrough there is none.
  void celebrate() override {
    const int now = feature.level();
    // The grade was noted when the page opened, so a breakthrough, which leaves it as it is, ends
    // here.
    if (!changeTo(grade, now)) return;
    celebrateGrowth(beadOf(widget("stars"), starOf(now) - 1), 45081);
    // Must be set before update(), or the final values would flash up before the count begins. The
    // 20 ticks of 0.05 seconds last about a second, and each one redraws the panel alone.
    toCome = ticks;
    update();
    rolling = inSteps(0.05, [this] {
      --toCome;
      panel.draw(step());
      return toCome > 0;
    });
  }

  // The shown values count up to those of the new grade: this subtracts the part that isn't shown yet.
  void holdBack(Attributes& values, int level) const {
    Attributes before = feature.gives(0, level - 1);
    // If a value rises from 100 to 140 and 5 of 20 ticks remain, 40 * 5 / 20 = 10 is held back and
    // 130 is shown. Multiplying first matters, as toCome / ticks alone would be rounded down to 0
    // in whole numbers.
    for (const auto& [type, value] : feature.gives(0, level)) values[type] -= (value - before[type]) * toCome / ticks;
  }

  GrowthStep step() const override {
    GrowthStep step = GearedPage::step();
    if (toCome) {
      holdBack(step.gives, feature.level());
      if (step.then) {
        // The next grade's values climb as well, starting from those of the present grade. The
        // power isn't held back and shows its new value at once.
        holdBack(*step.then, feature.level() + 1);
        *step.gain -= *step.gain * toCome / ticks;
      }
    }
    if (!feature.breaksThrough()) return step;
    step.act = "突破";
    step.hint = markup(20, COLOR_RICH::Green, linkToGains(step.costs[0].item, "获取途径"));
    return step;
  }

  static constexpr int ticks = 20;
  int grade = feature.level(), toCome = 0;  // ticks until the new values are reached
  Timer rolling;
  std::string shownModel;
};

Slot<Mounts> page;
const FunctionOpener opener{features::mounts, UI_Mounts};
const RedDot dot{"g_MountsStatus", [] {
                   if (!FunctionOpen.GetbOpenByFunctionId(features::mounts) || mounts.full()) return false;
                   // Training lights the dot only while no breakthrough is due, and at the full
                   // grade the dot stays dark altogether.
                   return mounts.canGrow() || (!mounts.breaksThrough() && training.canGrow(ofMount));
                 }};

}  // namespace

NodeRef UI_Mounts() {
  if (MountsInfo->getMountsId()) return page.open();
  PushMsg("提升等级到" + ReincarnationInfo.getShowLv(FunctionOpen.GetFunctionOpenLevel(features::mounts)).text + "级可获取坐骑");
  // The caller gets an empty reference, since no page was opened.
  return {};
}
void CloseUI_Mounts() { page.close(); }
