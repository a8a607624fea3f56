/*
 * Lets the player raise eight positions on the hero's equipment, one level at a time. The chosen
 * position is kept in `place`: a tap in `all` changes it through choose(), and the request, the
 * beads, the shield clip, the skills and the step are worked out from it. Levels and table rows
 * come from `feature`, so the page holds no copy of them and shows what they say at each drawing.
 */
#include <algorithm>

#include "base/colours.h"
#include "base/red_dots.h"
#include "base/screen_stack.h"
#include "base/text.h"
#include "screens/dialogs.h"
#include "screens/kit/glow.h"
#include "screens/kit/growth_page.h"
#include "screens/kit/level_beads.h"
#include "screens/kit/skill_icons.h"
#include "state/function_gate.h"
#include "state/items.h"
#include "state/protection.h"

namespace {

constexpr int positions = 8, mostSkills = 2;
constexpr int effects[positions] = {45141, 45146, 45140, 45142, 45148, 45143, 45147, 45145};  // clips, by position

class GodBlessPage : public GrowthPage {
 public:
  explicit GodBlessPage(int first)
      : GrowthPage(divineProtection,
                   {"神佑",
                    Tag("close"),
                    Tag("growth"),
                    Tag("beads"),
                    Tag("features"),
                    {.act = "升级", .full = "当前已达满级", .anyShort = "道具不足"}},
                   [this] { send_msg_20_136(place, false); }) {
    onTap("rules", [] {
      PushUI(UI_ActivityPumpkin_Explain(
          markup(22, COLOR_RICH::White,
                 "1.激活神佑部位后即可获得部位神佑属性，但是需要在对应部位穿戴装备，神佑属性才会生效\n"
                 "2.神佑技能在激活神佑部位后即可获得，且在神佑部位等级提高后自动升级，等级同神佑部位等级\n"
                 "3.角色装备栏会随着神佑部位的激活而改变外观")));
    });
    // An opener may pass a position out of range, so it is clamped before it indexes `effects`: 9
    // becomes 7 and -1 becomes 0.
    place = std::clamp(first, 0, positions - 1);
    all.choose(place);
    update();
  }

 private:
  void drawArt() override {
    for (int i = 0; i < positions; ++i) {
      const int level = feature.level(i);
      all.draw(i, {.item = EquipInfo.getWearedEquipByPos(i),
                   .name = std::string(EquipPosString[i]),
                   .level = level ? "+" + std::to_string(level) : "",
                   .frame = level ? protectionFrame(level) : "",
                   .dot = feature.canGrow(i)});
    }
    showBeads(widget("beads"), feature.highest(place), feature.level(place));
    replaceStill(widget("shield"), effects[place]);

    // Before the first level, its skills are shown as a preview.
    const int level = feature.level(place);
    // Level 0 reads the row of level 1. The cell joins skill and level with "_" and separates
    // skills with "|", so "501_3|502_3" gives two skills of level 3.
    const std::string brought = feature.rules.row(place, std::max(level, 1))["技能"];
    const Pieces pairs = Split(brought, "|");
    for (int i = 0; i < mostSkills; ++i) {
      const Pieces skill = Split(pairs[i], "_");
      skills.draw(i, {.skill = skill[0], .level = level ? int(skill[1]) : 0, .state = level ? "" : " (未激活)"});
    }
  }

  GrowthStep step() const override {
    GrowthStep step = GrowthPage::step();
    const int level = feature.level(place);
    // At level 4 this reads "+4" and the next step "+5". At level 0 the step is an activation, so
    // the words differ.
    step.now = std::string(EquipPosString[place]) + (level ? " +" + std::to_string(level) : " 未激活");
    step.next = "+" + std::to_string(level + 1);
    if (level == 0) step.act = "激活";
    // The gain is the attack value of the next level less that of the present one, so it needs a
    // next step.
    if (step.then) step.gain = calculateAttackByAttrs(*step.then) - calculateAttackByAttrs(step.gives);
    step.power = calculateAttackByAttrs(feature.total());
    return step;
  }

  Places all{*this, "positions", positions, [this](int position) {
               choose(position);
               return true;
             }};
  SkillIcons skills{*this, Tag("skills"), mostSkills};
};

Slot<GodBlessPage> page{[] { return page.open(0); }};
// Without a position the page opens at the first one.
const FunctionOpener opener{features::divineProtection, [](auto position) { return page.open(position.value_or(0)); }};
const RedDot dot{"GodBlessInfo.canLevUp", [] { return divineProtection.canGrowAny(); }};

}  // namespace
