// What the hero can cast, and where the player wants it. When he casts, fighting.h tells.
#pragma once
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/event.h"
#include "base/path.h"
#include "base/per_login.h"
#include "base/tables.h"

struct SkillRecord {
  int nID = 0;              // the same at all its levels
  int nIndexTble = 0;       // row of the skill table: one for each level
  bool boAuto = false;      // he casts it by himself
  int leftMs = 0;           // of its cool-down,
  double lastUseClock = 0;  // when that was told, in run time: the server may set its own clock back
  double coolDown() const;  // seconds that are left now, 0 when there are none
};

struct HeroSkills {
  std::vector<SkillRecord> skill;
  std::optional<SkillRecord> skill_Anger, skill_MakeWine;  // costs all his rage; learnt from brewing
  std::map<int, int> slots;                                // skill ids by slot
  bool locked = false;
};
inline PerLogin<HeroSkills> heroSkills;

// Slots of the skill bar. The first skill has the attack button, the others stand on the wheel.
inline constexpr int angerSlot = 0, attackSlot = 1, lastSlot = 9, wineSlot = 10;
const SkillRecord* skillInSlot(int slot);  // nothing in an empty one

const SkillRecord* knownSkill(int id);   // nothing before he has learnt it
std::optional<int> slotOf(int skillId);
int openSkillSlots();  // the highest that he can fill by now; dragon veins open more

inline Event<> skillsChanged;      // any of them, or its slot
inline Event<int> skillArrived;    // in this slot: new, or at another level
inline Event<int> skillCoolsDown;  // the one in this slot

// --- What he can learn
inline const TableIndex skill_table_index{mydb_skill_tbl, {"技能编号|nSkillID", "技能等级"}};  // by id and level
std::vector<int> skillsOf(int job);     // the ids of his class
int levelOf(int skillId);               // 0 before he has learnt it
bool standsOnWheel(int skillId);        // else it has a place of its own
std::string skillPicture(std::string_view name);
void learnSkill(int id);                // or its next level
void putSkill(int id, int slot);        // 0 takes it off the wheel
void castByItself(int id, bool byItself);

bool isAngerFull();

// In the story that a new character plays through first, he has but his first skill for a while.
void lockAllSkill(bool locked);

void castSkill(int id, int target, MapCell);  // at once; he turns there, and it cools down
