#include <algorithm>

#include "base/classes.h"
#include "base/red_dots.h"
#include "base/text.h"
#include "screens/kit/growth_page.h"
#include "screens/kit/level_beads.h"
#include "screens/kit/skill_icons.h"
#include "screens/kit/word_art.h"
#include "state/cultivation.h"
#include "state/function_gate.h"
#include "world/roles.h"

namespace {

constexpr int stageLevels = 8, skills = 4;

class JingMaiMain : public AttemptPage {
 public:
  JingMaiMain()
      : AttemptPage(meridians,
                    {"经脉", "close", "growth", "art", "features", {.act = "冲 脉", .full = "经脉已全部贯通"}, Sound::none, true},
                    {.bar = "progress fill",
                     .progress = "figures",
                     .automatic = "by itself",
                     .caption = "by itself text",
                     .start = "自动冲脉",
                     .stop = "取消自动",
                     .pastTheLevel = true},
                    SendMsg_19_16) {
    update();
  }

 private:
  void drawArt() override {
    AttemptPage::drawArt();
    const int level = feature.level(), stepsDone = level % stageLevels;
    // The eight meridians rise one after the other.
    showBeads(
        widget("art"), stageLevels, level > 0 && stepsDone == 0 ? stageLevels : stepsDone,
        [=](int meridian) { return level / stageLevels + (meridian < stepsDone); },
        [=](int meridian) { return level > 0 && (stepsDone == 0 || meridian < stepsDone) ? 45103 : 0; });
    const TableRow row = mydb_jingmai_tbl[level];
    if (level) writeDrawn(*this, "stage", row["经脉名称"], {"jingmai/" + row["名称ID"]});
    else write("stage", "经脉未通");
    drawSkills();
  }

  GrowthStep step() const override {
    GrowthStep step = AttemptPage::step();
    step.stock = usualCosts();
    return step;
  }

  // Returns the skill that the stage of this level raises, and its position, counted from 1.
  static Pieces skillOf(int level) {
    return Split(mydb_jingmai_tbl[level][columnOfClass("战士技能前端", PlayerPool.getHero()->job)], "|");
  }

  // Draws the four skills, and the one that rises at the end of this stage. The stages raise them in turn.
  void drawSkills() {
    const int level = feature.level();
    const int end = std::max(1, (level + stageLevels - 1) / stageLevels) * stageLevels;
    const int next = mydb_jingmai_tbl[end]["技能等级"];
    coming.draw(0, {skillOf(end)[0], next, std::to_string(next) + "级"});
    const std::vector<SkillLearnt> has = skillsOfMeridians(PlayerPool.getHero()->job, level);
    for (int i = 0; i < skills; ++i) learnt.draw(i, {has[i].id, has[i].level, std::to_string(has[i].level) + "级"});
  }

  // Celebrates the meridian that has risen, and after the last one the whole stage.
  void celebrate() override {
    const int stepsDone = feature.level() % stageLevels;
    celebrateGrowth(beadOf(widget("art"), std::max(stepsDone - 1, 0)), 45104);
    if (!stepsDone) celebrateGrowth(widget("art"), 45080);
  }

  // Shows the progress of an attempt, which may count several times.
  void stepTaken(bool grown) override {
    floatGain(std::max(1, feature.level(attemptMultiplier)));
    const int level = feature.level();
    if (grown && level % stageLevels == 0) coming.fly(0, learnt, int(skillOf(level)[1]) - 1);
  }

  SkillIcons coming{*this, Tag("stage skill"), 1}, learnt{*this, Tag("skills"), skills};
};

Slot<JingMaiMain> page;
const FunctionOpener opener{features::meridians, [] { return page.open(); }};
const RedDot dot{"g_JingMai_Status", [] { return meridians.canGrowAny(); }};

}  // namespace
