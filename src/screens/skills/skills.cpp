/*
 * Shows the hero's dragon veins and skills as two pages of one screen. For both, a table row and
 * its costs form a step, and that step decides the red dot, the shading of the button and what a
 * tap does. The screen owns the current page and the chosen skill; its rows and slot cells point
 * back to it to read the choice and to report taps. Changes of skills, items or the hero redraw
 * the current page, and the functions at the end register the screen with the function openers and
 * the red dot.
 */
#include "screens/skills.h"

#include <algorithm>

#include "base/levels.h"
#include "base/red_dots.h"
#include "base/screen.h"
#include "screens/kit/button_words.h"
#include "screens/kit/growth.h"
#include "state/dragon_veins.h"
#include "state/function_gate.h"
#include "state/items.h"
#include "state/known_items.h"
#include "state/resources.h"
#include "state/skills.h"
#include "world/roles.h"

namespace {

constexpr int page = items::skillPage;

// The next vein, or the next level of a skill, with its costs.
struct Step {
  bool allowed() const { return PlayerPool.getHero()->dwLevel >= next["需求等级"]; }
  // Tests the row first, so that the end of a table counts as impossible before its level is read.
  bool possible() const { return next && allowed() && covered(costs); }
  std::string wantedLevel() const { return "需要" + ReincarnationInfo.getShowLv(next["需求等级"]).text + "级"; }
  // Takes the step, or shows the player what is missing for it.
  template <class Take>
  void attempt(Take take) const {
    // Names one obstacle at a time: the level first, then the costs that fall short. The step is
    // taken if neither stands in the way. The row must exist, which the pages ensure by hiding the
    // button when there is no next step.
    if (!allowed()) PushMsg(wantedLevel());
    else if (!openGainOfShort(costs)) take();
  }
  TableRow next;
  std::vector<Cost> costs;
};

// The costs have a fixed order, goods first and gold second, because the pages show them by index.
// nextLevel keeps the same order.
Step nextVein() {
  const TableRow row = veinRow(PlayerPool.getHero()->dragonprogress + 1);
  return {row, {{items::dragonVeinStone, row["消耗龙脉石"].integer()}, {GRT_GOLD, row["消耗金币"].integer()}}};
}
// An unlearned skill has level 0, so its next level is 1 and learning is treated like any other
// raise.
Step nextLevel(int skill) {
  const TableRow row = skill_table_index(skill, levelOf(skill) + 1);
  return {row, {{page, row["消耗残页"].integer()}, {GRT_GOLD, row["消耗金币"].integer()}}};
}

// Returns a skill that the hero can learn, or else one that he can raise; 0: none.
int skillToImprove() {
  // Drops what can't be taken now, then moves unlearned skills to the front. The sort is stable,
  // so the job's order decides among equals: with levels 2, 0 and 1, the second skill wins.
  std::vector<int> possible = skillsOf(PlayerPool.getHero()->job);
  std::erase_if(possible, [](int skill) { return !nextLevel(skill).possible(); });
  std::ranges::stable_sort(possible, {}, [](int skill) { return levelOf(skill) > 0; });
  return possible.empty() ? 0 : possible.front();
}

// Describes one page by its widgets and by the test for its dot. The tests are plain function
// pointers, which lets the table below be constexpr and lets the red dot use it without an open
// screen.
struct SkillPage {
  SkillTab tab;
  Tag button, label, content, dot;
  const char* name;
  FunctionId function;
  bool (*offersStep)();
  // A locked function gives no dot, even if the hero could pay for the step.
  bool hasDot() const { return FunctionOpen.GetbOpenByFunctionId(function) && offersStep(); }
};
constexpr SkillPage tabs[] = {{dragonVeins, "veins tab", "veins tab text", "veins", "veins dot", "龙脉", features::dragonVeins,
                               [] { return nextVein().possible(); }},
                              {skillWheel, "skills tab", "skills tab text", "skills page", "skills dot", "技能", features::skills,
                               [] { return skillToImprove() != 0; }}};

// --- Dragon veins

class VeinCell : public Row<TableRow> {
 public:
  VeinCell() : Row("龙脉节点") {}
  void draw(const TableRow& vein) override {
    // With a progress of 5, vein 5 is open, vein 6 is next and vein 7 is locked. Exactly one of
    // the three marks is shown.
    const int progress = PlayerPool.getHero()->dragonprogress, number = vein["index"];
    const bool open = number <= progress, next = number == progress + 1;
    write("stage", markup(24, open ? COLOR_RICH::BGold : COLOR_RICH::Gray, vein["龙脉阶数"]));
    showIf(!open && !next, "locked");
    showIf(next, "next");
    showIf(open, "open");
    write("vein", markup(18, open ? COLOR_RICH::BGold : next ? COLOR_RICH::Green : COLOR_RICH::Gray, vein["龙脉重数"] + "重"));
  }
};

// --- Skills

class skillMain;

// Declared before the page but defined after it, because its methods call those of the page.
class SkillRow : public Row<int> {
 public:
  explicit SkillRow(skillMain* page);
  void draw(const int& skill) override;

 private:
  skillMain* const page;
};

// Its entry is the slot's number, not the skill in it. The skill is looked up at each draw.
class SlotCell : public Row<int> {
 public:
  explicit SlotCell(skillMain* page);
  void draw(const int& slot) override;

 private:
  skillMain* const page;
};

class skillMain : public Page {
 public:
  explicit skillMain(int first) : Page("技能") {
    hideHud();
    onTap("close", Sound::close, [this] { close(); });
    for (const SkillPage& tab : tabs)
      onTap(tab.button, [this, &tab] {
        // The page must be set before update, which fills the list, and the list must be filled
        // before showChosen can scroll in it.
        current = tab.tab;
        update();
        showChosen();
      });
    // The step is worked out at the tap, so it uses the hero's progress and goods of that moment.
    onTap("open vein", [] { nextVein().attempt(openNextVein); });
    onTap("learn", [this] { nextLevel(chosen).attempt([this] { learnSkill(chosen); }); });
    // Relies on the chosen skill being known; showSkills hides this button for an unlearned one.
    onTap("automatic", [this] { castByItself(chosen, !knownSkill(chosen)->boAuto); });
    const std::vector<int> own = skillsOf(PlayerPool.getHero()->job);
    // Prefers a skill that can be improved at once, then the job's first. A job without skills
    // leaves 0, which stands for no choice.
    chosen = skillToImprove();
    if (!chosen && !own.empty()) chosen = own.front();
    // Any value other than the skill page opens the veins.
    current = first == skillWheel ? skillWheel : dragonVeins;
    listen(skillsChanged, [this] { update(); });
    listen(itemsChanged, [this] { update(); });
    listen(heroChanged, [this] { update(); });
    update();
    showChosen();
  }

  void update() override {
    // Dots are refreshed for both pages, but just the current one has its content filled. The
    // other is filled when the player switches to it.
    for (const SkillPage& tab : tabs) {
      const bool isCurrent = tab.tab == current;
      widget<Image>(tab.button)->wear(isCurrent ? "tab.on" : "tab.off");
      write(tab.label, markup(22, isCurrent ? COLOR_RICH::Yellow : COLOR_RICH::White, tab.name));
      showIf(tab.hasDot(), tab.dot);
      showIf(isCurrent, tab.content);
    }
    if (current == dragonVeins) showVeins();
    else showSkills();
  }

  void choose(int skill) {
    chosen = skill;
    update();
  }
  int chosenSkill() const { return chosen; }

  // Puts the chosen skill into a slot, or takes it out if it is already there. With the skill in
  // slot 4, a tap on 4 sends slot 0 and a tap on 6 moves it to 6. The checks run from the slot to
  // the skill, so a locked slot is reported first.
  void put(int slot) {
    if (slot > openSkillSlots()) PushMsg("打通龙脉后开启");
    else if (!knownSkill(chosen)) PushMsg("请先学习该技能");
    else if (!standsOnWheel(chosen)) PushMsg("该技能有固定的位置");
    else putSkill(chosen, slot == slotOf(chosen) ? 0 : slot);
  }

 private:
  // Scrolls to the chosen skill.
  void showChosen() const {
    // The list shows the skills in this same order, so the position found here is also the row.
    const std::vector<int> own = skillsOf(PlayerPool.getHero()->job);
    if (current == skillWheel) list("skills")->toRow(static_cast<int>(std::ranges::find(own, chosen) - own.begin()));
  }

  void showVeins() {
    const TableRow now = latestVein();
    const Step step = nextVein();
    const TableRow& next = step.next;
    std::vector<TableRow> all;
    // Stops at the first missing number, so the veins in the table must be numbered from 1 without
    // gaps.
    for (int number = 1; veinRow(number); ++number) all.push_back(veinRow(number));
    list("vein list").renew<VeinCell>(all, {.gap = 4});
    write("vein", now ? now["龙脉重数"] + "重 " + now["龙脉阶数"] : "");
    picture("vein title", "res/img/name/" + now["角色面板显示称谓"] + ".png");
    const int slots = openSkillSlots() - attackSlot,
              more = next["技能栏开放数量"] - attackSlot;  // without the slot of the attack
    write("open slots", "技能栏 " + std::to_string(slots) + "格" +
                            (more > slots ? markup(20, COLOR_RICH::Green, "  下一重 " + std::to_string(more) + "格") : ""));
    const Attributes have = getAttrsByStr(now["属性"]);
    // After the last vein there is nothing to compare with, so the present attributes are shown
    // without growth.
    showGrowth(list("growth"), have, next ? std::optional(getAttrsByStr(next["属性"])) : std::nullopt);
    show({"open vein", "vein costs"}, bool(next));
    showIf(!next, "all open");
    // What follows needs the next row and its costs.
    if (!next) return;
    showCost(*this, {Tag("stone"), Tag("stones")}, step.costs[0]);
    showCost(*this, {Tag("vein gold icon"), Tag("vein gold")}, step.costs[1]);
    write("vein hint", step.allowed() ? "" : markup(20, COLOR_RICH::Red, step.wantedLevel()));
    shade("open vein", !step.possible());
  }

  void showSkills() {
    list("skills").renew<SkillRow>(skillsOf(PlayerPool.getHero()->job), {.gap = 8}, this);
    // The cells carry real slot numbers, so a tap can hand its entry to put unchanged. The
    // attack's slot isn't offered.
    list("slots").renew<SlotCell>(std::vector{2, 3, 4, 5, 6, 7, 8, 9}, {.gap = 8}, this);
    // The first case that fits wins: no slot is open, the skill can't be placed, it is already
    // placed, or it is ready to be placed.
    write("slots hint", openSkillSlots() <= attackSlot                  ? "学会的技能要放入格子才能施展，打通龙脉可开启格子"
                        : !knownSkill(chosen) || !standsOnWheel(chosen) ? ""
                        : slotOf(chosen) > attackSlot                   ? "选中的技能已放入格子，点击该格可取下"
                                                                        : "点击格子放入选中的技能");

    const SkillRecord* known = knownSkill(chosen);
    const Step step = nextLevel(chosen);
    const int level = levelOf(chosen);
    // An unlearned skill is described by its first level, as level 0 isn't looked up.
    const TableRow now = skill_table_index(chosen, std::max(level, 1));
    picture("picture", skillPicture(now["技能小图标编号|Skillssmalliconnumber"]));
    write("skill name", markup(28, COLOR_RICH::BGold, shownName(now["技能名称ID|SkillNameID"])));
    // The table's cooldown is divided by 1000 for display in seconds, so 5000 becomes 5.
    write("skill level", (known ? "等级 " + std::to_string(level) : "尚未学习") + "    冷却 " +
                             numberText(now["技能冷却时间|CoolDownTime"] / 1000) + "秒");
    write("skill effect", now["技能文字说明ID|DescID"]);
    // Left empty for an unlearned skill, whose first level is already described above.
    write("next effect",
          known && step.next ? markup(20, COLOR_RICH::Green, "下一级：" + step.next["技能文字说明ID|DescID"]) : "");
    showIf(known && standsOnWheel(chosen), "automatic");
    widget<Image>("automatic box")->wear(known && known->boAuto ? "check.on" : "check.off");

    show({"learn", "skill costs"}, bool(step.next));
    showIf(!step.next, "all learned");
    if (!step.next) return;
    showCost(*this, {Tag("page icon"), Tag("book pages")}, step.costs[0]);
    showCost(*this, {Tag("skill gold icon"), Tag("skill gold")}, step.costs[1]);
    // A level that is too low takes precedence over the usual words, so the button itself says why
    // it is shaded.
    writeOnButton(*this, "learn", "learn text", !step.allowed() ? step.wantedLevel() : known ? "升级" : "学习");
    shade("learn", !step.possible());
  }

  // Greys a button, but leaves it touchable, since a tap shows what is missing.
  void shade(Tag button, bool shaded) const {
    if (shaded) FUN_Shader_HD(widget(button));
    else FUN_Shader_Close(widget(button));
  }

  int current = dragonVeins, chosen = 0;
};

SkillRow::SkillRow(skillMain* page) : Row("技能列表"), page(page) {
  // Choosing updates the whole page, which moves the highlight here and refreshes the details and
  // slots.
  onTap("skill", [this] { this->page->choose(entry()); });
}
void SkillRow::draw(const int& skill) {
  const int level = levelOf(skill);
  const TableRow row = skill_table_index(skill, std::max(level, 1));
  widget<Image>("skill")->wear(skill == page->chosenSkill() ? "row.on" : "row.off");
  picture("picture", skillPicture(row["技能小图标编号|Skillssmalliconnumber"]));
  widget("picture")->setLook(level > 0 ? Look::plain : Look::grey);
  write("skill name", shownName(row["技能名称ID|SkillNameID"]));
  write("level", level > 0 ? "等级 " + std::to_string(level) : "未学习");
  // Each row tests its own step, so several skills can carry a dot at once.
  showIf(nextLevel(skill).possible(), "dot");
}

SlotCell::SlotCell(skillMain* page) : Row("技能格"), page(page) {
  onTap("slot", [this] { this->page->put(entry()); });
}
void SlotCell::draw(const int& slot) {
  // Null for an empty slot, so each use below tests it first.
  const SkillRecord* skill = skillInSlot(slot);
  showIf(skill, "skill");
  if (skill) picture("skill", skillPicture(mydb_skill_tbl[skill->nIndexTble]["技能小图标编号|Skillssmalliconnumber"]));
  // A slot with a skill in it isn't marked as locked, whatever its number.
  showIf(!skill && slot > openSkillSlots(), "locked");
  showIf(skill && skill->nID == page->chosenSkill(), "chosen");
}

// Opens on the skills, whereas the default of UI_skillMain is the veins.
Slot<skillMain> screen{[] { return UI_skillMain(skillWheel); }};

const FunctionOpener forVeins{features::dragonVeins, [] { return UI_skillMain(dragonVeins); }};
const FunctionOpener forSkills{features::skills, [](auto tab) { return UI_skillMain(tab.value_or(skillWheel)); }};
// One dot stands for the screen as a whole: it is lit if either page offers a step.
const RedDot dot{"g_DragUpdateStatus", [] { return std::ranges::any_of(tabs, &SkillPage::hasDot); }};

}  // namespace

NodeRef UI_skillMain(int tab) { return screen.open(tab); }
void CloseUI_skillMain() { screen.close(); }
