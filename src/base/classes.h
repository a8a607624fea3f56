// The classes of heroes, numbered as in records and tables.
#pragma once
#include <string_view>

constexpr std::string_view classNames[] = {"战士", "法师", "道士"};

constexpr int everyClass = 3;  // in tables: for heroes of every class
constexpr bool isFor(int wanted, int job) { return wanted == everyClass || wanted == job; }
