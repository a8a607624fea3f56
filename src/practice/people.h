// The other players of the practice world.
#pragma once
#include <algorithm>
#include <cstdint>
#include <string_view>
#include <vector>

std::int64_t usualPower(int level);  // practice/strikes.h

struct Person {
  const char *name, *clan;
  int job, sex, level;
  int pkValue = 0;
  std::int64_t power() const { return usualPower(level); }
};
inline constexpr int redFrom = 2400;  // the PK value from which a name is red
// The mightiest come first.
inline constexpr Person people[] = {
    {"醉卧长安", "九州盟", 1, 1, 95},   {"沐晚晴", "听雪楼", 1, 0, 92},   {"青丘月", "九州盟", 2, 0, 88},
    {"独孤问天", "问剑山庄", 0, 1, 87}, {"云中鹤影", "听雪楼", 0, 1, 86}, {"顾长风", "问剑山庄", 2, 1, 79},
    {"一剑霜寒", "", 0, 1, 74},         {"红袖添香", "", 1, 0, 63},       {"剑舞流年", "问剑山庄", 0, 0, 57, 2800},
    {"小桥流水", "", 2, 0, 41},
};

// All other players, the mightiest first: `people`, who are met everywhere, and those who are only met in guilds and teams.
const std::vector<const Person*>& everybody();

bool isMetEverywhere(const Person&);
bool isAway(const Person&);  // not signed in

// The mightiest of each class has a statue in the city.
inline constexpr int firstStatue = 52811;  // row of the NPC table
inline const Person* honouredBy(int statue) {
  const Person* mightiest = std::ranges::find(people, statue - firstStatue, &Person::job);
  return mightiest == std::end(people) ? nullptr : mightiest;
}

// The unique id of a person. The ids of practice characters are larger.
std::int64_t idOf(const Person&);
const Person* findPerson(std::int64_t id);
const Person* findPerson(std::string_view name);
