// The skills that the hero finds during the spring race. He can cast each of them once.
#include <algorithm>
#include <array>

#include "base/screen.h"
#include "screens/kit/map_panel.h"
#include "state/fighting.h"
#include "state/skills.h"
#include "state/spring_race.h"
#include "world/map.h"
#include "world/roles.h"

namespace {

std::string iconOf(int skill) { return skillPicture(skill_table_index(skill, 1)["技能小图标编号|Skillssmalliconnumber"]); }

// The skills found are kept in SpringRaceInfo, and slots says which of them lies under which
// button. A cast has to remove the skill from both.
class Racing_Skill : public Page {
 public:
  Racing_Skill() : Page("竞速技能轮盘") {
    onTap("attack", [] { PushMsg("活动中无法使用职业技能"); });
    // The attack button only shows a message here, but it keeps the picture of the hero's usual
    // attack, if he has one in that slot.
    if (const SkillRecord* attack = skillInSlot(attackSlot))
      picture("attack picture", skillPicture(mydb_skill_tbl[attack->nIndexTble]["技能小图标编号|Skillssmalliconnumber"]));
    for (int slot = 0; slot < std::ssize(slots); ++slot) onTap(nth("skill", slot), [this, slot] { cast(slot); });
    listen(raceChanged, [this] { update(); });
    update();
  }

  // Puts new skills into the first free slots. A skill without a free slot isn't shown.
  void update() override {
    for (const int skill : SpringRaceInfo->skills) {
      const auto free = std::ranges::find(slots, 0);
      // Each change of the race brings the whole list again, so skills already in a slot are
      // passed over: with slots 7, 0, 0, 0 and skills 7, 8 only 8 is added, to the second slot. A
      // skill that finds no slot stays in the list and gets its chance at a later update.
      if (free != slots.end() && std::ranges::count(slots, skill) == 0) *free = skill;
    }
    showSlots();
  }

 private:
  void showSlots() const {
    for (int slot = 0; slot < std::ssize(slots); ++slot) {
      showIf(slots[slot], nth("skill", slot));
      if (slots[slot]) picture(nth("picture", slot), iconOf(slots[slot]));
    }
  }

  void cast(std::size_t slot) {
    const RoleRef<HeroRecord> hero = PlayerPool.getHero();
    if (!hero || !slots[slot]) return;
    const TableRow skill = skill_table_index(slots[slot], 1);
    // The cell before the hero is the aim unless the kind of target below replaces it.
    const MapCell ahead = beside(hero->logicPos, hero->dir);
    RaceCast order{.skill = skill["技能编号|nSkillID"], .x = ahead.x, .y = ahead.y, .dir = hero->dir};
    RoleRef<Role> target = PlayerPool.getPlayerById(GetSeletedTarget());
    const bool helps = skill["是否增益技能|IsGain"] != 0;
    // A skill that doesn't help needs an enemy. If the selected role isn't one, the automatically
    // selected role is taken, which may be nobody.
    if (!helps && (!target || GetRelation(*target) != hostile)) target = PlayerPool.getPlayerById(GetAutoSeletedTarget());
    if (skill["自动选取目标"] == 1) {
      if (!target || !target->alive()) target = PlayerPool.getPlayerById(GetAutoSeletedTarget());
      constexpr int nobodyThere = 1006;
      // The message alone doesn't stop the cast. Whether a target is indispensable is decided
      // below.
      if (target) hero->face(target->logicPos);
      else PushMsg(nobodyThere);
    }
    constexpr int onArea = -1;  // the skill hits an area before the hero and needs no target
    switch (skill["目标区域类型|SectorType"] == 0 ? int(skill["技能目标类型|TargetType"]) : onArea) {
      case 1:
      // These kinds are cast on the hero himself, whomever he has selected.
      case 3: order.target = hero->id; break;
      case 2:
      case 4:
      case 8:
      case 9:
        // Returns before anything is sent or removed, so the skill isn't used up.
        if (!target) return;
        order.x = target->logicPos.x;
        order.y = target->logicPos.y;
        [[fallthrough]];
      default:
        if (target) order.target = target->id;
    }
    castRaceSkill(order);
    if (!hero->rideid) hero->loadRoleAnimate("fight_qingkan");
    // Must come before the slot is cleared, since the slot still holds the id to remove. If the
    // skill stayed in the shared list, the next update() would put it back into a free slot.
    std::erase(SpringRaceInfo->skills, slots[slot]);
    slots[slot] = 0;
    showSlots();
  }

  // Skill ids by button; 0 marks a free slot.
  std::array<int, 4> slots{};
};

Slot<Racing_Skill> wheel{[] {
  SpringRaceInfo->skills = {90001, 90002, 90003};
  return wheel.open();
}};

class Racing_SkillLearn : public Page {
 public:
  explicit Racing_SkillLearn(int skill) : Page("竞速技能获得框") {
    const Cell name = skill_table_index(skill, 1)["技能名称ID|SkillNameID"];
    picture("picture", iconOf(skill));
    write("skill", markup(24, COLOR_RICH::Blue, "【" + std::string(shownName(name)) + "】"), Align::centre);
    write("words", markup(22, COLOR_RICH::PaleGold, "恭喜学会技能"), Align::centre);
    after(2, [this] { close(); });
  }
};

Slot<Racing_SkillLearn> learnt{[] { return learnt.open(90001); }};
const Listening learned = raceSkillLearned.listen([](int skill) { PushUI(learnt.open(skill)); });

PanelPlace place{wheel, [] { return Map_GetNowMapData().nSpecialMark == MapMark::springRace; }, [] { return wheel.open(); }};

}  // namespace
