// What a stage can give to a hero of this class.
#pragma once
#include "screens/kit/reward_row.h"

std::vector<Reward> stageDrops(int onlyId);
