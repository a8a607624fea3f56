#include "state/casting.h"

#include <algorithm>

#include "base/screen_stack.h"
#include "state/buffs.h"
#include "state/fighting.h"
#include "state/quests.h"
#include "state/talents.h"
#include "world/selection.h"

namespace {

constexpr double pace = 0.1;  // seconds between two calls by fighting.cpp
constexpr int fireWall = 20300, healing = 30200, poison = 30300, dog = 30600;
constexpr int shields[] = {20500, 20800, 30500, 30800, 31000};
constexpr int blades[] = {10400, 10500, 11100};  // used in place of the plain attack

struct Casting {
  int armed = 0;
  double settles = 3;  // seconds that the hero has to stand still before he renews anything
};
PerLogin<Casting> casting;

bool lasts(const SkillRecord& skill) { return skill.nID == poison || skill.nID == dog || std::ranges::count(shields, skill.nID); }

// Whether a lasting skill should be cast again, because its effect on the hero, or on the foe in his reach, has ended.
bool isDue(const SkillRecord& skill) {
  const RoleRef<HeroRecord> hero = PlayerPool.getHero();
  if (skill.nID == dog)
    return std::ranges::none_of(PlayerPool.playerList, [&](const auto& role) {
      return role.second->pType == Role::monster && role.second->szMasterName == hero->fullname;
    });
  const bool poisons = skill.nID == poison;
  const RoleRef<Role> bearer = poisons ? presentFoe() : PlayerPool.getPlayerById(hero->id);
  if (!bearer || (poisons && steps(hero->logicPos, bearer->logicPos) > reach())) return false;
  const TableRow row = mydb_skill_tbl[skill.nIndexTble];
  const int status = (poisons ? withTalent(row, godWeapon.level(groupPoison)) : row)["技能挂接状态编号1|AttachStatusVec1"];
  return status && std::ranges::none_of(buffsOf(bearer->id), [=](const BuffRecord& buff) {
           constexpr int keepsPoisonAway = 6;  // the special attribute of a status that protects from poison
           return buff.statusid == status || (poisons && buff.row()["特殊属性|nSpecialType"] == keepsPoisonAway);
         });
}

// Whether healing would help the hero, or the friend whom the player has selected.
bool isHurt() {
  constexpr double enough = 0.85;
  const auto lacksLife = [](const Role& role) { return role.nNowHp < enough * role.dwMaxHP; };
  return lacksLife(*PlayerPool.getHero()) || lacksLife(*chosenFriend());
}

bool hasManaFor(const SkillRecord& skill) {
  const RoleRef<HeroRecord> hero = PlayerPool.getHero();
  return manaFor(mydb_skill_tbl[skill.nIndexTble], hero->dwMaxMP) <= hero->nNowMp;
}

// Returns a skill that is ready and that the hero can pay, among those that he casts automatically.
template <class Condition>
const SkillRecord* readySkill(Condition isWanted) {
  for (int slot = lastSlot; slot >= attackSlot; --slot)
    if (const SkillRecord* skill = skillInSlot(slot);
        skill && skill->boAuto && skill->coolDown() == 0 && hasManaFor(*skill) && isWanted(*skill))
      return skill;
  return nullptr;
}

}  // namespace

int reach() {
  constexpr int byClass[] = {1, 6, 6};
  return byClass[PlayerPool.getHero()->job];
}

bool isGain(const SkillRecord& skill) { return mydb_skill_tbl[skill.nIndexTble]["是否增益技能|IsGain"] != 0; }

bool checkMana(const SkillRecord& skill) {
  constexpr int manaShort = 50020;
  const bool pays = hasManaFor(skill);
  if (!pays) PushMsg(manaShort);
  return pays;
}

void cast(const SkillRecord& skill, const Role& target) {
  const RoleRef<HeroRecord> hero = PlayerPool.getHero();
  castSkill(skill.nID, target.id, target.id ? target.logicPos : beside(hero->logicPos, hero->dir));
}

void arm(int skill) { casting->armed = skill; }

bool strike(const Role& foe, bool automatic) {
  const SkillRecord* blow = knownSkill(casting->armed);
  const bool isRested = blow && blow->coolDown() == 0;
  if (isRested) casting->armed = 0;
  if (!isRested || !checkMana(*blow))
    blow = readySkill([automatic](const SkillRecord& skill) {
      return automatic ? !lasts(skill) && (skill.nID != healing || isHurt()) : std::ranges::count(blades, skill.nID) > 0;
    });
  if (!blow) blow = skillInSlot(attackSlot);
  if (!blow || blow->coolDown() > 0) return false;
  cast(*blow, isGain(*blow) ? *chosenFriend() : foe);
  return true;
}

bool renewsWhatLasts(bool fights) {
  const RoleRef<HeroRecord> hero = PlayerPool.getHero();
  if (!hero->stepList.empty() || (casting->settles -= pace) > 0) return false;
  if (hero->feature_state.hidden || hero->rideid || *isGathering) return false;
  const bool hasTarget = fights || presentFoe()->id == chosenRole;  // outside a fight, the hero only harms a selected foe
  const SkillRecord* skill = readySkill(
      [hasTarget](const SkillRecord& skill) { return lasts(skill) && (hasTarget || skill.nID != poison) && isDue(skill); });
  if (skill) cast(*skill, *(skill->nID == poison ? presentFoe() : RoleRef<Role>()));
  return skill;
}

const SkillRecord* fireWallReady() {
  return readySkill([](const SkillRecord& skill) { return skill.nID == fireWall; });
}
