/*
 * Keeps the hero's skills in step with the server's messages and sends the player's orders about
 * them. A full list replaces the record, a cool-down message changes one skill in it, and both
 * raise events for whoever shows the skill bar. Lookups go from slot to id to record, so a slot
 * whose id has no record counts as empty. Orders to learn, place or automate a skill leave the
 * record alone, while a cast starts the cool-down here at once.
 */
#include "state/skills.h"

#include <algorithm>

#include "base/debug_switches.h"
#include "base/globals.h"
#include "base/messages.h"
#include "base/tables.h"
#include "engine/timer.h"
#include "proto/fight.pb.h"
#include "state/dragon_veins.h"
#include "state/known_rows.h"
#include "world/roles.h"

namespace {

SkillRecord read(const fight::Skills::Skill& told) {
  knowsRow(mydb_skill_tbl, "skill", told.nindextble());
  // The time left is stored together with the moment of reading, so it runs down without further
  // messages.
  return {told.nid(), told.nindextble(), told.boauto() == 1, told.leftms(), runTime()};
}

// Searches the ordinary skills first, then the two that are kept apart. The pointer leads into the
// record itself, so it must not be kept beyond the next full list.
SkillRecord* known(HeroSkills& own, int skillId) {
  const auto skill = std::ranges::find(own.skill, skillId, &SkillRecord::nID);
  if (skill != own.skill.end()) return &*skill;
  for (auto* other : {&own.skill_Anger, &own.skill_MakeWine})
    if (*other && (*other)->nID == skillId) return &**other;
  return nullptr;
}

const On<fight::Skills> told{[](const fight::Skills& told) {
  // Only the lock outlives a new list, as nothing in the message sets it. The old record is moved
  // out to find below what is new.
  HeroSkills before = std::exchange(*heroSkills, {.locked = heroSkills->locked});
  for (const auto& skill : told.skill()) heroSkills->skill.push_back(read(skill));
  if (told.has_skill_anger()) heroSkills->skill_Anger = read(told.skill_anger());
  if (told.has_skill_makewine()) heroSkills->skill_MakeWine = read(told.skill_makewine());
  // Slots 0 and 10 are ignored here because skillInSlot serves them from their own fields.
  for (const auto& [slot, skill] : told.slots())
    if (slot >= attackSlot && slot <= lastSlot) heroSkills->slots[slot] = skill;
  if (!told.skill().empty()) heroSkills->slots.try_emplace(attackSlot, told.skill(0).nid());  // the plain attack is never missing
  skillsChanged();

  // Without this, a login would announce the whole bar as newly learnt.
  if (before.skill.empty()) return;  // the first message of this login
  for (int slot = angerSlot; slot <= lastSlot; ++slot)
    if (const SkillRecord* skill = skillInSlot(slot)) {
      // Compared by id and table row, so a skill that has only moved to another slot stays silent.
      const SkillRecord* earlier = known(before, skill->nID);
      if (!earlier || earlier->nIndexTble != skill->nIndexTble) skillArrived(slot);
    }
}};

void coolDown(int skillId, int milliseconds) {
  if (SkillRecord* skill = known(*heroSkills, skillId)) {
    skill->leftMs = milliseconds;
    skill->lastUseClock = runTime();
  }
  // The event comes after the record is updated, so listeners already read the new time. A skill
  // in no slot cools down without an event.
  if (const std::optional<int> slot = slotOf(skillId)) skillCoolsDown(*slot);
}
const On<fight::SkillCoolsDown> coolsDown{[](const fight::SkillCoolsDown& told) { coolDown(told.skillid(), told.leftms()); }};

}  // namespace

const SkillRecord* knownSkill(int id) { return known(*heroSkills, id); }
// Goes through skillInSlot, so during a lock only the attack skill has a slot.
std::optional<int> slotOf(int skillId) {
  for (int slot = angerSlot; slot <= wineSlot; ++slot)
    if (const SkillRecord* skill = skillInSlot(slot); skill && skill->nID == skillId) return slot;
  return {};
}
int openSkillSlots() {
  const TableRow vein = latestVein();
  return vein ? int(vein["技能栏开放数量"]) : 1;
}

// The ten-thousands of an id give the class, counted from 1, while `job` counts from 0: id 20003
// belongs to job 1. Asking for level 1 keeps the higher levels of a skill from repeating its id.
std::vector<int> skillsOf(int job) {
  constexpr int perClass = 10000;
  std::vector<int> ids;
  for (const TableRow row : mydb_skill_tbl)
    if (const int id = row["技能编号|nSkillID"]; id / perClass == job + 1 && row["技能等级"] == 1 && row["需求等级"] > 0)
      ids.push_back(id);  // all others come from features that the hero cultivates
  return ids;
}
int levelOf(int skillId) {
  const SkillRecord* skill = knownSkill(skillId);
  return skill ? int(mydb_skill_tbl[skill->nIndexTble]["技能等级"]) : 0;
}
// Also true for a skill that is in no slot at all.
bool standsOnWheel(int skillId) {
  const SkillRecord *attack = skillInSlot(attackSlot), *anger = skillInSlot(angerSlot);
  return (!attack || attack->nID != skillId) && (!anger || anger->nID != skillId);
}
int manaFor(const TableRow& skill, int fullMana) {  // in percent in the table, so that the same row serves all levels
  // Multiplied in 64 bits before the division, so large mana can't overflow: 15 percent of 2050
  // gives 307, rounded down.
  return static_cast<int>(std::clamp<std::int64_t>(skill["消耗法力百分比"].integer(), 0, 100) * fullMana / 100);
}
std::string skillPicture(std::string_view name) { return "res/UIEditor/Ostrel/skillIcon/" + std::string(name) + ".png"; }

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

// 2500 ms read at run time 10 leave 1.5 seconds at 11, and 0 from 12.5 on.
double SkillRecord::coolDown() const { return NO_CD ? 0 : std::max(lastUseClock + leftMs / 1000. - runTime(), 0.); }

const SkillRecord* skillInSlot(int slot) {
  HeroSkills& own = *heroSkills;
  // The records and slots stay as they are during a lock, so lifting it needs no new message.
  if (own.locked && slot != attackSlot) return nullptr;
  if (slot == angerSlot) return own.skill_Anger ? &*own.skill_Anger : nullptr;
  if (slot == wineSlot) return own.skill_MakeWine ? &*own.skill_MakeWine : nullptr;
  const auto chosen = own.slots.find(slot);
  return chosen == own.slots.end() ? nullptr : known(own, chosen->second);
}

bool isAngerFull() { return PlayerPool.getHero()->Anger >= globalValue(Global::fullRage); }

void castSkill(int id, int target, MapCell cell) {
  const RoleRef<HeroRecord> hero = PlayerPool.getHero();
  // He has to turn first, since the order below sends his direction.
  hero->face(cell);
  fight::stFightAttackSkill order;
  order.set_target(target);
  order.set_skillid(id);
  order.set_dstx(cell.x);
  order.set_dsty(cell.y);
  order.set_dir(hero->dir);
  send(order);
  // The skill cools down at once; the server's answer may correct this. Without a time in the table, it takes as long as a plain
  // attack.
  constexpr int ofABlow = 800;
  // The hero must have learnt the skill: its record is used here without a check.
  const int told = mydb_skill_tbl[knownSkill(id)->nIndexTble]["技能冷却时间|CoolDownTime"];
  coolDown(id, told > 0 ? told : ofABlow);
}

void lockAllSkill(bool locked) {
  heroSkills->locked = locked;
  skillsChanged();
}
