// All skills that partners can learn, by their tiers.
#include "base/screen.h"
#include "screens/companions.h"
#include "screens/companions/skill_book.h"
#include "screens/kit/tabs.h"

namespace {

class Partner_SkillPreview : public SkillBook {
 public:
  Partner_SkillPreview() : SkillBook(60) {
    hide({"learn part", "raise part", "forget part", "full", "level"});
    showTier(0);
  }

 private:
  void showTier(int tier) {
    std::vector<KnownSkill> skills = getAllPartnerSkills();
    std::erase_if(skills, [tier](const KnownSkill& skill) { return skill.skillType != tier + 1; });
    list(skills, false);
    if (skills.empty()) pickNone();
    else pick(skills.front());
  }

  void tell(const KnownSkill& skill, int level) override {
    int top = level;
    while (huobanskill_tbl_index(skill.skillid, top + 1)) ++top;
    describe(skill.skillid, level, "满级效果：", top);
  }

  Tabs tabs{*this, Tag("tiers"), {"初级技能", "中级技能", "高级技能"}, [this](int tier) { showTier(tier); }};
};

Slot<Partner_SkillPreview> popUp;

}  // namespace

NodeRef UI_Partner_SkillPreview() { return popUp.open(); }
