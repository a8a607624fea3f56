/*
 * Shows the partner, which is raised by attempts, together with a row of skill slots. Partner_Main
 * passes its texts and tags to AttemptPage and draws name, model, pills and slots from the present
 * table row. A tap on a SkillSlot opens the page for that slot. hasSkillDot() decides about the
 * dots both on the slots and on the entrance to the page, so the two agree.
 */
#include <algorithm>

#include "base/red_dots.h"
#include "base/screen.h"
#include "engine/change.h"
#include "screens/companions.h"
#include "screens/companions/blessing_question.h"
#include "screens/companions/skill_book.h"
#include "screens/dialogs.h"
#include "screens/kit/growth_page.h"
#include "screens/kit/monster_model.h"
#include "screens/kit/word_art.h"
#include "state/companions.h"
#include "state/function_gate.h"
#include "state/help_texts.h"
#include "state/per_sign_in.h"

namespace {

constexpr Ink white{22, COLOR_RICH::White}, green{22, COLOR_RICH::Green}, red{22, COLOR_RICH::Red};

PerSignIn<bool> neverAsk;

// A locked slot has no dot. A filled one has it if its skill can be raised, and an empty one if
// there is a skill to learn; a negative skillid stands for an empty slot.
bool hasSkillDot(int slot) {
  if (slot >= openPartnerSlots()) return false;
  const PartnerSkill skill = partnerSkillIn(slot);
  if (skill.skillid >= 0) return canRaisePartnerSkill(skill.skillid);
  return std::ranges::any_of(getAllPartnerSkills(), [](const KnownSkill& known) { return known.state == learnable; });
}

class SkillSlot : public Row<int> {
 public:
  SkillSlot() : Row("伙伴3") {
    onTap("slot", [this] { PushUI(UI_Partner_Skill(entry())); });
  }
  void draw(const int& slot) override {
    const bool open = slot < openPartnerSlots();
    const PartnerSkill skill = partnerSkillIn(slot);
    // A locked slot is still drawn, with the lock in place of the picture, but it can't be tapped.
    enable({"slot"}, open);
    showIf(open, "picture");
    showIf(!open, "lock");
    const bool taken = skill.skillid >= 0;
    picture("picture", taken ? partnerSkillPicture(skill.skillid) : "res/UIEditor/Ostrel/huoban/dianjilingwu.png");
    if (taken) FUN_Shader_Close(widget("picture"));
    else FUN_Shader_Shine(widget("picture"));
    showIf(hasSkillDot(slot), "dot");
  }
};

class Partner_Main : public AttemptPage {
 public:
  Partner_Main()
      : AttemptPage(partner, {"伙伴", "close", "growth", "art", 0, {.act = "培 养", .full = "伙伴已满阶"}},
                    {.bar = "blessing fill",
                     .progress = "progress",
                     .automatic = "automatic",
                     .caption = "automatic text",
                     .start = "自动培养",
                     .stop = "取消培养",
                     .endsQuietly = true},
                    send_msg_3_101) {
    onTap("close", Sound::close, [this] { leave(); });
    onTap("preview", [] { PushUI(UI_Partner_SkillPreview()); });
    onTap("rules", [] {
      const TableRow row = mydb_shuoming_tbl[3];
      PushUI(UI_ActivityPumpkin_Explain(row["文本内容"], "res/UIEditor/Ostrel/title/" + row["图片标题"]));
    });
    update();
  }

 private:
  TableRow row() const { return feature.rules.row(0, feature.level()); }

  void leave() {
    // Asks only if the present row clears the blessing overnight and there is still a level to
    // reach. The amount gathered so far plays no part.
    if (row()["跨天重置"] != 1 || feature.full()) return close();
    askBeforeLeaving({neverAsk,
                      white("祝福值将在") + red("24点") + white("清空，成功进阶可获得更多") + green("属性") +
                          white("以及解锁新的") + green("伙伴形态") + white("，是否继续升阶？"),
                      false},
                     whileOpen([this] { close(); }));
  }

  std::string stageOf(int level) const {
    const TableRow row = feature.rules.row(0, level);
    // The row's 大阶 gives the stage and its 前端阶数 the star: 2 and 3 become "2阶3星".
    return row["大阶"] + "阶" + row["前端阶数"] + "星";
  }

  void drawArt() override {
    AttemptPage::drawArt();
    const TableRow now = row();
    // At the full level the picture of the stage is "manjie" instead of one with a number, such as
    // "3jie".
    const std::string stage = feature.full() ? std::string("man") : now["大阶"];
    writeDrawn(*this, "name", now["伙伴名称"] + stageOf(feature.level()), {"huoban/" + now["名称ID"], "zuoqi/" + stage + "jie"});
    tellPills("pills", "pills tip", "伙伴资质丹");
    showIf(!feature.full(), "blessing");
    // A breakthrough is offered as a single act, so the automatic attempts are hidden; step()
    // renames the button on the same condition.
    if (mustBreakThrough()) hide({"automatic"});
    // The model is loaded again only when its name changes, so that frequent redraws don't restart
    // it. The scale is stored in ten-thousandths: 8000 means 0.8.
    if (const std::string model = now["面板模型"]; changeTo(shownModel, model))
      showModel(*widget("art"), "Role_Action/" + model + "/stand/A0", "", static_cast<float>(now["面板缩放"]) / 10'000, 0.8f);
    std::vector<int> slots(partnerSkillSlots);
    // Fills the list with 0, 1, 2 and so on. Locked slots are included, and perLine equals their
    // number, so they all stand in one line.
    std::ranges::generate(slots, [slot = 0]() mutable { return slot++; });
    list("skills").renew<SkillSlot>(std::move(slots), {.gap = 3, .perLine = partnerSkillSlots});
  }

  // Looks at the row of the next level, because that is where the cost of breaking through to it
  // is kept.
  bool mustBreakThrough() const { return bool(feature.next()["突破消耗"]); }

  void celebrate() override { celebrateGrowth(widget("art"), 45098); }
  void stepTaken(bool /*grown*/) override { celebrate(); }  // every attempt raises the partner a little

  GrowthStep step() const override {
    GrowthStep step = AttemptPage::step();
    const int level = feature.level();
    step.now = stageOf(level);
    // Stage and star are enough on both sides here: unlike the names of fashions, these texts
    // contain no name that would have to be cut off.
    step.next = stageOf(level + 1);
    step.stock = usualCosts();
    addPills(step);
    if (mustBreakThrough()) step.act = "突 破";
    return step;
  }

  std::string shownModel;
};

Slot<Partner_Main> page;
const FunctionOpener opener{features::partner, [] { return page.open(); }};
// One reason is enough: the partner's own growth is asked first, and the slots are searched only
// if it gives none.
const RedDot dot{"g_PartnerMainRedState", [] {
                   if (partner.canGrow()) return true;
                   for (int slot = 0; slot < partnerSkillSlots; ++slot)
                     if (hasSkillDot(slot)) return true;
                   return false;
                 }};

}  // namespace
