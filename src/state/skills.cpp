#include "state/skills.h"

#include <algorithm>

#include "base/debug_switches.h"
#include "base/fighting.h"
#include "base/messages.h"
#include "base/roles.h"
#include "base/server_clock.h"
#include "base/tables.h"
#include "proto/fight.pb.h"
#include "state/dragon_veins.h"

namespace {

// --- What he knows

SkillRecord read(const fight::Skills::Skill& told) {
  return {told.nid(), told.nindextble(), told.boauto() == 1, told.leftms(), server.clock()};
}

SkillRecord* known(HeroSkills& own, int skillId) {
  const auto skill = std::ranges::find(own.skill, skillId, &SkillRecord::nID);
  if (skill != own.skill.end()) return &*skill;
  for (auto* other : {&own.skill_Anger, &own.skill_MakeWine})
    if (*other && (*other)->nID == skillId) return &**other;
  return nullptr;
}

const On<fight::Skills> told{[](const fight::Skills& told) {
  HeroSkills before = std::exchange(*heroSkills, {.locked = heroSkills->locked});
  for (const auto& skill : told.skill()) heroSkills->skill.push_back(read(skill));
  if (told.has_skill_anger()) heroSkills->skill_Anger = read(told.skill_anger());
  if (told.has_skill_makewine()) heroSkills->skill_MakeWine = read(told.skill_makewine());
  for (const auto& [slot, skill] : told.slots())
    if (slot >= attackSlot && slot <= lastSlot) heroSkills->slots[slot] = skill;
  skillsChanged();

  if (before.skill.empty()) return;  // he has just come
  for (int slot = angerSlot; slot <= lastSlot; ++slot)
    if (const SkillRecord* skill = skillInSlot(slot)) {
      const SkillRecord* earlier = known(before, skill->nID);
      if (!earlier || earlier->nIndexTble != skill->nIndexTble) skillArrived(slot);
    }
}};

void coolDown(int skillId, int milliseconds) {
  if (SkillRecord* skill = known(*heroSkills, skillId)) {
    skill->leftMs = milliseconds;
    skill->lastUseClock = server.clock();
  }
  if (const std::optional<int> slot = slotOf(skillId)) skillCoolsDown(*slot);
}
const On<fight::SkillCoolsDown> coolsDown{
    [](const fight::SkillCoolsDown& told) { coolDown(told.skillid(), told.leftms()); }};

// --- How he casts

struct Casting {
  int waiting = 0;  // skill that he casts as soon as he can
  MapCell goal;     // where he goes for it
  int armed = 0;    // skill that goes with his next attack
  Timer attempts;
};
PerLogin<Casting> casting;

// Who a skill is meant for: the player's choice, or who is next. Some are for the hero himself.
RoleRef<Role> targetOf(const SkillRecord& skill) {
  constexpr int farthest = 8;
  const RoleRef<Role> chosen = PlayerPool.getPlayerById(GetSeletedTarget());
  if (mydb_skill_tbl[skill.nIndexTble]["是否增益技能|IsGain"] != 0) return chosen;
  if (chosen && chosen->alive()) return chosen;
  const RoleRef<Role> foe = PlayerPool.getPlayerById(GetAutoSeletedTarget());
  if (!foe || steps(PlayerPool.getHero()->logicPos, foe->logicPos) > farthest) return {};
  SetTouchPlayer_UI_TargetSelet(foe->id);
  return foe;
}

// Whether he is on his way to where the skill reaches his foe.
bool goesNear(const SkillRecord& skill) {
  constexpr int reaches[] = {1, 6, 6};  // by class
  const RoleRef<HeroRecord> hero = PlayerPool.getHero();
  const RoleRef<Role> foe = targetOf(skill);
  if (!foe || GetRelation(*foe) != hostile || !hero->isAbleMove()) return false;
  const int reach = reaches[hero->job];
  const auto isNear = [&](MapCell cell) { return cell.x >= 0 && steps(cell, foe->logicPos) <= reach; };
  if (isNear(hero->logicPos)) {
    if (casting->goal.x >= 0) hero->stopRun();
    return false;
  }
  if (!hero->stepList.empty() && isNear(casting->goal)) return true;
  hero->runByAStar(foe->logicPos.x, foe->logicPos.y);
  hero->stepList.removeFirst(reach);
  if (hero->stepList.empty()) return false;
  casting->goal = {hero->stepList.front().x, hero->stepList.front().y};
  return true;
}

// The player has sent him elsewhere meanwhile. Who fights by himself may be on any way when a skill is wished for.
bool isCalledAway() {
  const StepList& way = PlayerPool.getHero()->stepList;
  if (way.empty()) return false;
  return casting->goal.x < 0 ? !g_getPlayerFightStatu() : MapCell{way.front().x, way.front().y} != casting->goal;
}

bool castable(const SkillRecord& skill) {
  return PlayerPool.getHero()->isAbleMove() && skill.coolDown() == 0;
}

// Some skills take the place of a plain blow whenever they are ready.
const SkillRecord* inPlaceOfBlow() {
  constexpr int blades[] = {10400, 10500, 11100};
  for (int slot = lastSlot; slot > attackSlot; --slot)
    if (const SkillRecord* skill = skillInSlot(slot);
        skill && skill->boAuto && std::ranges::count(blades, skill->nID) && castable(*skill))
      return skill;
  return nullptr;
}

void order(int id, int target, MapCell cell) {
  const RoleRef<HeroRecord> hero = PlayerPool.getHero();
  if (cell != hero->logicPos) hero->face(cell);
  fight::stFightAttackSkill order;
  order.set_target(target);
  order.set_skillid(id);
  order.set_dstx(cell.x);
  order.set_dsty(cell.y);
  order.set_dir(hero->dir);
  send(order);
  // He needn't wait for the server's word, which may correct this.
  coolDown(id, mydb_skill_tbl[known(*heroSkills, id)->nIndexTble]["技能冷却时间|CoolDownTime"]);
}

void cast(int slot, const SkillRecord& skill) {
  int id = skill.nID;
  if (slot == attackSlot) {
    const SkillRecord* armed = known(*heroSkills, casting->armed);
    if (armed && castable(*armed)) {
      id = armed->nID;
      casting->armed = 0;
    } else if (const SkillRecord* blade = inPlaceOfBlow()) {
      id = blade->nID;
    }
  }
  const RoleRef<HeroRecord> hero = PlayerPool.getHero();
  const RoleRef<Role> target = targetOf(skill);
  order(id, target->id, target ? target->logicPos : beside(hero->logicPos, hero->dir));
}

// Once the request is dealt with, there is one more attempt for the next.
bool tryToCast() {
  if (casting->waiting == 0) return false;
  const std::optional<int> slot = slotOf(casting->waiting);
  const SkillRecord* skill = slot ? skillInSlot(*slot) : nullptr;
  if (skill && *slot == angerSlot && !isAngerFull()) skill = nullptr;
  if (isCalledAway()) skill = nullptr;
  if (skill && goesNear(*skill)) return true;
  casting->goal = {};
  const bool canCast = skill && castable(*skill);
  if (!skill || canCast || *slot == angerSlot) casting->waiting = 0;
  if (canCast) cast(*slot, *skill);
  return true;
}

}  // namespace

const SkillRecord* knownSkill(int id) { return known(*heroSkills, id); }
std::optional<int> slotOf(int skillId) {
  for (int slot = angerSlot; slot <= wineSlot; ++slot)
    if (const SkillRecord* skill = skillInSlot(slot); skill && skill->nID == skillId) return slot;
  return {};
}
int openSkillSlots() {
  const TableRow vein = veinRow(PlayerPool.getHero()->dragonprogress);
  return vein ? int(vein["技能栏开放数量"]) : 1;
}

std::vector<int> skillsOf(int job) {
  constexpr int perClass = 10000;
  std::vector<int> ids;
  for (const TableRow row : mydb_skill_tbl)
    if (const int id = row["技能编号|nSkillID"];
        id / perClass == job + 1 && row["技能等级"] == 1 && row["需求等级"] > 0)
      ids.push_back(id);  // the others come with what he cultivates
  return ids;
}
int levelOf(int skillId) {
  const SkillRecord* skill = knownSkill(skillId);
  return skill ? int(mydb_skill_tbl[skill->nIndexTble]["技能等级"]) : 0;
}
bool standsOnWheel(int skillId) {
  const SkillRecord *attack = skillInSlot(attackSlot), *anger = skillInSlot(angerSlot);
  return (!attack || attack->nID != skillId) && (!anger || anger->nID != skillId);
}
std::string skillPicture(std::string_view name) {
  return "res/UIEditor/Ostrel/skillIcon/" + std::string(name) + ".png";
}

void learnSkill(int id) {
  fight::LearnSkill learn;
  learn.set_nid(id);
  send(learn);
}
void putSkill(int id, int slot) {
  fight::PutSkill put;
  put.set_nid(id);
  put.set_slot(slot);
  send(put);
}
void castByItself(int id, bool byItself) {
  fight::CastByItself order;
  order.set_nid(id);
  order.set_boauto(byItself);
  send(order);
}

bool isAboutToCast() { return casting->waiting != 0; }

double SkillRecord::coolDown() const {
  return NO_CD ? 0 : std::max(lastUseClock + leftMs / 1000. - server.clock(), 0.);
}

const SkillRecord* skillInSlot(int slot) {
  HeroSkills& own = *heroSkills;
  if (own.locked && slot != attackSlot) return nullptr;
  if (slot == angerSlot) return own.skill_Anger ? &*own.skill_Anger : nullptr;
  if (slot == wineSlot) return own.skill_MakeWine ? &*own.skill_MakeWine : nullptr;
  const auto chosen = own.slots.find(slot);
  return chosen == own.slots.end() ? nullptr : known(own, chosen->second);
}

bool isAngerFull() { return PlayerPool.getHero()->Anger >= mydb_quanju_tbl[28]["值(必填)|value"]; }

bool castOnGround(int skillId, MapCell cell) {
  const SkillRecord* skill = known(*heroSkills, skillId);
  constexpr int farthest = 8;
  if (!skill || !castable(*skill) || steps(PlayerPool.getHero()->logicPos, cell) > farthest) return false;
  order(skillId, 0, cell);
  return true;
}

void lockAllSkill(bool locked) {
  heroSkills->locked = locked;
  skillsChanged();
}

void UseSkill_Player(int slot) {
  const RoleRef<HeroRecord> hero = PlayerPool.getHero();
  const SkillRecord* skill = skillInSlot(slot);
  if (!hero || hero->speState || !skill) return;
  if (slot != angerSlot) {
    constexpr int neverArmed = 30400;
    const int group =
        skill->nID == neverArmed ? 0 : mydb_skill_tbl[skill->nIndexTble]["前端施法互斥组|Forbid"];
    if (group > 0 && (group < 10 || !castable(*skill))) {
      casting->armed = skill->nID;
      return;
    }
    if (casting->waiting && slotOf(casting->waiting) == angerSlot) return;
  }
  // While he fights by himself, he goes where the fight is.
  if (slot == angerSlot || !g_getPlayerFightStatu()) hero->stopRun();
  casting->waiting = skill->nID;
  if (!casting->attempts.running() && tryToCast()) casting->attempts = every(0.1, tryToCast);
}
