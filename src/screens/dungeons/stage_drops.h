// Returns what a stage can drop for the hero's class.
#pragma once
#include "screens/kit/reward_row.h"

std::vector<Reward> stageDrops(int onlyId);
