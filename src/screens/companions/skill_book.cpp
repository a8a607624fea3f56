#include "screens/companions/skill_book.h"

#include "base/screen.h"
#include "engine/sight.h"

namespace {

class SkillCell : public Row<KnownSkill> {
 public:
  SkillCell(bool badges, const std::function<void(const KnownSkill&)>& pick) : Row("伙伴2"), badges(badges) {
    onTap("skill", [this, pick] { pick(entry()); });
  }
  void draw(const KnownSkill& skill) override {
    const TableRow row = huobanskill_tbl_index(skill.skillid, 1);
    picture("picture", partnerSkillPicture(skill.skillid));
    write("name", row["技能名称"]);
    const bool badge = badges && skill.state < notYet;
    showIf(badge, "badge");
    if (badge) picture("badge", "res/UIEditor/Ostrel/huoban/lingwu" + std::to_string(skill.state) + ".png");
  }

 private:
  const bool badges;
};

}  // namespace

std::string partnerSkillPicture(int partnerSkill) {
  return "res/UIEditor/Ostrel/huoban/" + huobanskill_tbl_index(partnerSkill, 1)["技能icon"] + ".png";
}

SkillBook::SkillBook(float right) : Page("伙伴1") {
  onTap("close", Sound::close, [this] { close(); });
  onTap("back", [this] { back(); });
  for (const Tag panel : {Tag("list"), Tag("info")}) widget(panel)->moveBy(right, 0);
  way = widget("info")->size().width / 2;
  home = widget("list")->position().x + way;
  hide({"info"});
  widget("list")->moveBy(way, 0);
}

void SkillBook::list(const std::vector<KnownSkill>& known, bool badges) {
  Page::list("skills").show<SkillCell>(known, {.gap = 8, .perLine = 4}, badges,
                                       std::function([this](const KnownSkill& skill) { pick(skill); }));
}

void SkillBook::showAlone() {
  alone = true;
  hide({"list"});
  show({"info"});
  widget("info")->moveBy(-widget("list")->size().width / 2, 0);
}

void SkillBook::pick(const KnownSkill& skill) {
  chosen = skill.skillid;
  if (!widget("info")->visible() && !sliding) {
    sliding = true;
    slide(home - way);
    after(0.3, [this] {
      sliding = false;
      show({"info"}, chosen != none);
    });
  }
  tell(skill, std::max(partnerSkillLevel(skill.skillid), 1));
}

void SkillBook::pickNone() {
  chosen = none;
  hide({"info"});
}

void SkillBook::back() {
  if (sliding) return;
  if (alone || !widget("info")->visible()) return close();
  hide({"info"});
  slide(home);
  restsAfterTap(*widget("back"));
}

void SkillBook::slide(float x) {
  const NodeRef panel = widget("list");
  panel->stopAction(1);
  panel->run(moveTo(0.3f, {x, panel->position().y}).tagged(1));
}

void SkillBook::describe(int skillId, int level, std::string_view caption, int other, std::string_view more) {
  const TableRow row = huobanskill_tbl_index(skillId, level), then = huobanskill_tbl_index(skillId, other);
  picture("icon", partnerSkillPicture(skillId));
  write("name", row ? row["技能名称"].text() : "未知技能");  // newer than this client's tables
  std::string effects = markup(20, COLOR_RICH::Green, "技能效果：\n") + markup(20, COLOR_RICH::White, row["技能描述"]);
  if (then) effects += "\n\n" + markup(20, COLOR_RICH::Green, caption) + "\n" + markup(20, COLOR_RICH::White, then["技能描述"]);
  if (!more.empty()) effects += "\n\n" + std::string(more);
  Page::list("effects").write(effects);
}
