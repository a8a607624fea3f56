// Who else plays in the practice world.
#pragma once
#include <algorithm>
#include <cstdint>
#include <string_view>
#include <vector>

struct Person {
  const char *name, *clan;
  int job, sex, level;
  std::int64_t power;
};
inline constexpr Person people[] = {
    {"醉卧长安", "九州盟", 1, 1, 95, 2'846'200}, {"沐晚晴", "听雪楼", 1, 0, 92, 2'511'840},
    {"青丘月", "九州盟", 2, 0, 88, 2'203'500},   {"独孤问天", "问剑山庄", 0, 1, 94, 2'087'330},
    {"云中鹤影", "听雪楼", 0, 1, 86, 1'764'900}, {"顾长风", "问剑山庄", 2, 1, 79, 1'433'120},
    {"一剑霜寒", "", 0, 1, 74, 1'102'400},       {"红袖添香", "", 1, 0, 63, 868'750},
    {"剑舞流年", "问剑山庄", 0, 0, 57, 640'210}, {"小桥流水", "", 2, 0, 41, 402'680},
};

// Those who are met in guilds alone, or look for one.
const std::vector<Person>& guildPeople();

// Only the mightiest hasn't come today.
inline bool isAway(const Person& person) { return &person == people; }

// The guilds that won the siege after the merge. Their masters claim its rewards.
inline constexpr std::string_view siegeWinners[] = {"九州盟", "听雪楼"};

// The mightiest of each class has a statue in the city.
inline constexpr int firstStatue = 52811;  // row of the NPC table
inline const Person* honouredBy(int statue) {
  const Person* mightiest = nullptr;
  for (const Person& person : people)
    if (person.job == statue - firstStatue && (!mightiest || person.power > mightiest->power)) mightiest = &person;
  return mightiest;
}

// Their only ids; players' own are larger.
std::int64_t idOf(const Person&);
const Person* findPerson(std::int64_t id);
const Person* findPerson(std::string_view name);
