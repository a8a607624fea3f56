// The god weapon of the hero's class, and the talents that it brings.
#pragma once
#include <string>
#include <vector>

#include "state/growing.h"

// Place 0 is the weapon, 1 to 16 are its talents, 17 to 22 those of the peak.
extern const Growing godWeapon;
constexpr int wheelTalents = 16, allTalents = 22;
constexpr int pointsEarned = allTalents + 1;  // behind them: talent points in all

// A taoist with this talent poisons whole groups.
constexpr int groupPoison = 4;
// What a skill becomes by a talent of this level: itself, without one.
TableRow withTalent(const TableRow& skill, int level);

// What a talent wants of others: so many levels. everyTalent stands for all of the wheel but the last.
struct TalentWish {
  int talent, level;
  bool met() const;
};
constexpr int everyTalent = 100;
std::vector<TalentWish> wishesOf(int talent);
std::string stillMissing(int talent);  // a line for each condition; empty: it can be learnt

std::int64_t powerOf(int place, int level);
std::int64_t godWeaponPower();  // with all talents
void sendShenBingOpt(int talent = 0);  // raises the weapon, or a talent
