// The classes of heroes, numbered as in records and tables.
#pragma once
#include <algorithm>
#include <string>
#include <string_view>

constexpr std::string_view classNames[] = {"战士", "法师", "道士"};

// Many tables have a column for each class. Returns the one for this class from the one for warriors: "法师奖励" from "战士奖励".
inline std::string columnOfClass(std::string_view ofWarriors, int job) {
  return std::string(classNames[std::clamp(job, 0, 2)]).append(ofWarriors.substr(classNames[0].size()));
}

constexpr int everyClass = 3;  // in tables: for heroes of every class
constexpr bool isFor(int wanted, int job) { return wanted == everyClass || wanted == job; }
