// Money and the like go by the items that stand for them.
#pragma once
#include "state/resources.h"

constexpr int gold = GRT_GOLD, ingots = GRT_YB, experience = GRT_EXP, soul = GRT_SOUL;
