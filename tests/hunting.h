// A minute of hunting, by which rewards are measured. tools/income.py writes tables with the same numbers.
#pragma once
#include "practice/income.h"

inline constexpr int killsAMinute = 18;
inline double goldOfAMinute(int level) { return killsAMinute * 40. * levelOfIncome(level); }
