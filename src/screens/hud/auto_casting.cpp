// Some skills the hero casts by himself, whoever leads the fight: he renews his shields, calls his dog, and poisons whom
// the player has selected. The player switches it on for each of them.
#include <algorithm>

#include "base/ground_tap.h"
#include "base/per_login.h"
#include "base/roles.h"
#include "engine/timer.h"
#include "screens/quests.h"
#include "state/buffs.h"
#include "state/session.h"
#include "state/skills.h"
#include "state/talents.h"

namespace {

constexpr int fireWall = 20300, poison = 30300, dog = 30600;
constexpr int shields[] = {20500, 20800, 30500, 30800, 31000};
constexpr double pace = 0.2;

PerLogin<double> waits;  // seconds that he still stands idle after his arrival

bool carries(int role, int status) {
  return std::ranges::any_of(buffsOf(role), [status](const BuffRecord& buff) { return buff.statusid == status; });
}

int statusOf(const SkillRecord& skill) {
  const TableRow row = mydb_skill_tbl[skill.nIndexTble];
  return (skill.nID == poison ? withTalent(row, godWeapon.level(groupPoison))
                              : row)["技能挂接状态编号1|AttachStatusVec1"];
}

bool isDue(const SkillRecord& skill) {
  const int status = statusOf(skill);
  if (std::ranges::count(shields, skill.nID)) return status && !carries(PlayerPool.heroId, status);
  if (skill.nID == dog)
    return std::ranges::none_of(PlayerPool.playerList, [name = PlayerPool.getHero()->fullname](const auto& role) {
      return role.second->szMasterName == name;
    });
  if (skill.nID != poison || !GetSeletedTarget() || GetRelation(GetSeletedTarget()) != hostile) return false;
  constexpr int keepsPoisonAway = 6;  // special attribute of a status
  return !carries(GetSeletedTarget(), status) &&
         std::ranges::none_of(buffsOf(GetSeletedTarget()),
                              [](const BuffRecord& buff) { return buff.row()["特殊属性|nSpecialType"] == keepsPoisonAway; });
}

void check() {
  const RoleRef<HeroRecord> hero = PlayerPool.getHero();
  if (!hero || !hero->stepList.empty() || (*waits -= pace) > 0) return;
  if (!hero->alive() || hero->feature_state.hidden || getHeroBeControl() || hero->rideid || g_getCollectionState() || isAboutToCast())
    return;
  for (int slot = attackSlot; slot <= lastSlot; ++slot)
    if (const SkillRecord* skill = skillInSlot(slot); skill && skill->boAuto && skill->coolDown() == 0 && isDue(*skill))
      return UseSkill_Player(slot);
}

struct Checks {
  Timer timer;
};
PerLogin<Checks> checks;

const Listening entered = worldEntered.listen([] {
  constexpr double atFirst = 3;
  *waits = atFirst;
  checks->timer = every(pace, check);
  // In a fight a tap on the ground sets it on fire.
  takesGroundTap = [](MapCell cell) {
    const std::optional<int> slot = slotOf(fireWall);
    const RoleRef<Role> foe = PlayerPool.getPlayerById(GetSeletedTarget());
    return slot && skillInSlot(*slot)->boAuto && foe && foe->alive() && GetRelation(*foe) == hostile && castOnGround(fireWall, cell);
  };
});

}  // namespace
