// The ids of the items that stand for money, experience and souls.
#pragma once
#include "state/resources.h"

constexpr int gold = GRT_GOLD, ingots = GRT_YB, experience = GRT_EXP, soul = GRT_SOUL;
