// The classes that a player can choose from, as records and tables number them.
#pragma once
#include <string_view>

constexpr std::string_view classNames[] = {"战士", "法师", "道士"};

constexpr int everyClass = 3;  // can use a thing
constexpr bool isFor(int wanted, int job) { return wanted == everyClass || wanted == job; }
