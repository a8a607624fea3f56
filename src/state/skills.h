// The hero's skills, and the slots into which the player puts them. state/fighting.h decides when the hero casts them.
#pragma once
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/event.h"
#include "base/per_login.h"
#include "base/tables.h"
#include "world/path.h"

struct SkillRecord {
  int nID = 0;              // the same at all its levels
  int nIndexTble = 0;       // row of the skill table: one for each level
  bool boAuto = false;      // the hero casts it automatically
  int leftMs = 0;           // what was left of its cool-down at `lastUseClock`
  double lastUseClock = 0;  // run time, since the server's clock can be set back
  double coolDown() const;  // the seconds that are left now; 0: ready
};

struct HeroSkills {
  std::vector<SkillRecord> skill;
  std::optional<SkillRecord> skill_Anger, skill_MakeWine;  // the skill that costs all rage, and the one from brewing
  std::map<int, int> slots;                                // skill ids by slot
  bool locked = false;
};
inline PerLogin<HeroSkills> heroSkills;

// Slots of the skill bar. The first skill has the attack button, the others stand on the wheel.
inline constexpr int angerSlot = 0, attackSlot = 1, lastSlot = 9, wineSlot = 10;
const SkillRecord* skillInSlot(int slot);  // nullptr: the slot is empty

const SkillRecord* knownSkill(int id);  // nullptr: the hero hasn't learnt it
std::optional<int> slotOf(int skillId);
int openSkillSlots();  // the highest slot that can be filled by now; dragon veins open more

inline Event<> skillsChanged;      // skills or their slots have changed
inline Event<int> skillArrived;    // the slot of a skill that is new or has another level
inline Event<int> skillCoolsDown;  // the slot of the skill

// --- Learning skills
inline const TableIndex skill_table_index{mydb_skill_tbl, {"技能编号|nSkillID", "技能等级"}};  // by id and level
std::vector<int> skillsOf(int job);                // the ids of the skills that a class can learn
int levelOf(int skillId);                          // 0: not learnt
bool standsOnWheel(int skillId);                   // false for the attack skill and the rage skill, which have their own buttons
int manaFor(const TableRow& skill, int fullMana);  // what a cast costs
std::string skillPicture(std::string_view name);
void learnSkill(int id);          // also learns its next level
void putSkill(int id, int slot);  // 0 takes it off the wheel
void castByItself(int id, bool byItself);

bool isAngerFull();

// In the story that a new character plays first, only the first skill is available for a while.
void lockAllSkill(bool locked);

void castSkill(int id, int target, MapCell);  // casts a skill at once; the hero turns to the cell, and the skill cools down
