// All skills that partners can learn, by their tiers.
#include "base/screen.h"
#include "screens/companions.h"
#include "screens/companions/skill_book.h"
#include "screens/kit/tabs.h"

namespace {

class Partner_SkillPreview : public SkillBook {
 public:
  Partner_SkillPreview() : SkillBook(60) {
    hide({"learn part", "raise part", "forget part", "full", "level", "requirement"});
    showTier(0);
  }

 private:
  void showTier(int tier) {
    std::vector<KnownSkill> skills = getAllPartnerSkills();
    std::erase_if(skills, [tier](const KnownSkill& skill) { return skill.skillType != tier + 1; });
    list(skills, false);
    if (skills.empty()) hide({"info"});
    else pick(skills.front());
  }

  void tell(const KnownSkill& skill, int level) override {
    describe(skill.skillid, level);
    int top = level;
    while (huobanskill_tbl_index(skill.skillid, top + 1)) ++top;
    write("next title", markup(20, COLOR_RICH::Green, "满级效果："));
    write("next", huobanskill_tbl_index(skill.skillid, top)["技能描述"]);
  }

  Tabs tabs{*this, Tag("tiers"), {"初级技能", "中级技能", "高级技能"}, [this](int tier) { showTier(tier); }};
};

Slot<Partner_SkillPreview> popUp;

}  // namespace

NodeRef UI_Partner_SkillPreview() { return popUp.open(); }
