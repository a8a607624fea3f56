// The god weapon of the hero's class, and the talents that it brings.
#pragma once
#include <string>
#include <vector>

#include "state/growing.h"

// Place 0 is the weapon, 1 to 16 are its talents, 17 to 22 those of the peak.
extern const Growing godWeapon;
constexpr int wheelTalents = 16, allTalents = 22;
constexpr int pointsEarned = allTalents + 1;  // a further key: all talent points ever earned

TableRow talentRow(int job, int talent, int level);

// With this talent, a taoist poisons whole groups.
constexpr int groupPoison = 4;
// The row that replaces a skill's row at this level of its talent; the same row if there is none.
TableRow withTalent(const TableRow& skill, int level);

// A condition of a talent: another one must have this level. everyTalent stands for all talents on the wheel except the last.
struct TalentWish {
  int talent, level;
  bool met() const;
};
constexpr int everyTalent = 100;
std::vector<TalentWish> wishesOf(int talent);
std::string stillMissing(int talent);  // a line for each condition that isn't met; empty: it can be learnt

std::int64_t powerOf(int place, int level);
std::int64_t godWeaponPower();         // including all talents
void sendShenBingOpt(int talent = 0);  // raises the weapon, or a talent
