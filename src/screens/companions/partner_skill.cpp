// A slot for a skill of the partner: learns, raises or forgets the skill in it.
#include <algorithm>

#include "base/screen.h"
#include "screens/companions.h"
#include "screens/companions/skill_book.h"
#include "screens/dialogs.h"
#include "screens/kit/growth.h"
#include "screens/kit/item_icon.h"

namespace {

constexpr Ink white{22, COLOR_RICH::White}, white20{20, COLOR_RICH::White}, red{22, COLOR_RICH::Red};

// An action on a skill, with its price in a part of the page.
struct Action {
  // For a skill at level 3, raising it reads the price in row 4, while forgetting it reads row 3.
  // Learning starts from level 0 and so reads row 1.
  Tag part, price;
  const char* column;
  int ahead;  // added to the skill's level: the row that has the price
};
constexpr Action learn{"learn part", "learn cost", "升级消耗", 1}, raise{"raise part", "raise cost", "升级消耗", 1},
    forget{"forget part", "forget cost", "遗忘消耗", 0};

// Works with three notions of a skill: held is the one in the slot, picked the one last selected
// in the list, and chosen the one whose prices and actions are shown. An empty slot gets the list
// of all skills to learn from, a filled one shows its own skill alone.
class Partner_Skill : public SkillBook {
 public:
  explicit Partner_Skill(int slot) : slot(slot) {
    hide({"tiers"});
    onTap("learn", [this] {
      // The request is sent only if nothing is short; otherwise the sources of the missing item
      // are opened. The parameter named slot would hide the member here, so the lambda goes
      // through this.
      if (!openGainOfShort(costs(learn))) send_msg_3_103(EOT_UPGRADE, this->slot, chosen);
    });
    onTap("raise", [this] {
      if (!openGainOfShort(costs(raise))) send_msg_3_103(EOT_UPGRADE, this->slot);
    });
    onTap("forget", [this] {
      if (!openGainOfShort(costs(forget))) askToForget();
    });
    // A tap on a part of the page, beside its button, shows where the items of its price come
    // from.
    for (const Action* action : {&learn, &raise, &forget})
      onTap(action->part, [this, action] {
        for (const Cost& price : costs(*action)) openGainOf(price.item);
      });
    listen(hasGrown, [this](FunctionId function, int refusal) {
      if (function == partner.rules.function && !refusal) update();
    });
    // Changed items affect the colours of the prices but not the slot, so a redraw is enough and
    // held stays as it is.
    listen(itemsChanged, [this] { redraw(); });
    // Set directly and not through update(), which compares the slot with an earlier state that
    // doesn't exist yet.
    held = partnerSkillIn(slot);
    if (held.skillid < 0) {
      list(getAllPartnerSkills(), true);
    } else {
      showAlone();
      tellHeld();
    }
  }

  // Called when the slot has changed. After forgetting, the page closes.
  void update() override {
    const PartnerSkill before = std::exchange(held, partnerSkillIn(slot));
    if (held.skillid < 0 && before.skillid >= 0) return close();
    redraw();
  }

 private:
  void redraw() {
    // An unlearned skill has level 0 and is described as it would be at level 1. If the picked
    // skill has just been learned into this slot, tell() passes on to tellHeld(), and the page
    // changes from learning to raising.
    if (picked) tell(*picked, std::max(partnerSkillLevel(chosen), 1));
    else if (held.skillid >= 0) tellHeld();
  }

  // Returns the price of an action on the shown skill; empty if it is free.
  std::vector<Cost> costs(const Action& action) const {
    const Cost cost = costOf(huobanskill_tbl_index(chosen, partnerSkillLevel(chosen) + action.ahead)[action.column]);
    return cost.needed ? std::vector{cost} : std::vector<Cost>();
  }

  void offer(std::initializer_list<const Action*> actions, bool atTheTop) {
    for (const Action* action : {&learn, &raise, &forget}) {
      // Parts that aren't listed are hidden, so each call sets the state of all three.
      const bool offered = std::ranges::count(actions, action) > 0;
      showIf(offered, action->part);
      if (!offered) continue;
      CItemIcon& icon = iconIn(widget(action->price), 0.9f);
      icon.setTouchable(false);
      // Hidden first, because a free action has no price and the loop below then never shows the
      // icon.
      icon.setVisible(false);
      for (const Cost& price : costs(*action)) {
        icon.setVisible(true);
        icon.setItemData(price.item);
        icon.setNumber(markup(20, covered(price) ? COLOR_RICH::White : COLOR_RICH::Red, std::to_string(price.needed)));
      }
    }
    showIf(atTheTop, "full");
  }

  void writeLevel(std::string_view colour, std::string_view level) {
    write("level", white20("等级：") + markup(20, colour, level));
  }

  void tell(const KnownSkill& skill, int level) override {
    picked = skill;
    if (skill.skillid == held.skillid) return tellHeld();
    const bool known = partnerSkillLevel(skill.skillid) > 0;
    describe(skill.skillid, level, nextLevel, known ? level + 1 : 0);
    // The held skill has been dealt with above, so a known skill here isn't the one in this slot,
    // and there is nothing to do with it from here.
    if (known) offer({}, skill.state == highest);
    else if (held.skillid < 0) offer({&learn}, false);
    else offer({}, false);  // the slot contains another skill
    if (known) writeLevel(COLOR_RICH::Green, std::to_string(level));
    else writeLevel(COLOR_RICH::Red, "未领悟");
  }

  void tellHeld() {
    // Must come before offer(), whose prices are looked up for the chosen skill.
    chosen = held.skillid;
    const TableRow next = huobanskill_tbl_index(held.skillid, held.skilllv + 1);
    // At the highest level there is no next row and so no demand on the partner. A demand that
    // isn't met is only told in red; the actions offered below depend on the rows alone.
    const bool tooYoung = next && partner.level() < next["需要伙伴等级"];
    describe(held.skillid, held.skilllv, nextLevel, held.skilllv + 1,
             tooYoung ? white20("需求伙伴阶数：") + markup(20, COLOR_RICH::Red, next["需要伙伴等级"]) : "");
    if (next) offer({&raise, &forget}, false);
    else if (huobanskill_tbl_index(held.skillid, held.skilllv)) offer({&forget}, true);
    else offer({}, false);  // the table has no price for this level
    writeLevel(COLOR_RICH::Green, std::to_string(held.skilllv));
  }

  void askToForget() {
    // What is returned depends on the present level's row. If it returns nothing, the question
    // leaves that part out.
    const Cost back = costOf(huobanskill_tbl_index(held.skillid, held.skilllv)["分解返还技能点"]);
    const std::string returned =
        !back.needed ? white("遗忘技能后")
                     : white("遗忘技能后可返还") +
                           markup(22, itemColour(back.item), itemName(back.item) + "*" + std::to_string(back.needed));
    // Agreeing only sends the request. The page closes later, when update() finds the slot empty.
    PushUI(UI_CommonTipBox(returned + white("，对应技能将被") + red("删除") + white("，是否确定？"),
                           {.onOk = whileOpen([this] { send_msg_3_103(EOT_FORGET, slot); }),
                            .align = Align::centre,
                            .cancelText = "取 消",
                            .okText = "确 定"}));
  }

  static constexpr std::string_view nextLevel = "下一级效果：";
  const int slot;
  PartnerSkill held;
  std::optional<KnownSkill> picked;
};

Slot<Partner_Skill> popUp{[] { return UI_Partner_Skill(0); }};

}  // namespace

NodeRef UI_Partner_Skill(int slot) { return popUp.open(slot); }
