// Functions that the quest screens share.
#pragma once
#include <string>

#include "base/widgets.h"

// Shows the rewards of a quest in the slots "reward0" to "reward6": at most three resources and four items.
inline constexpr int questSlots = 7;
void showQuestRewards(const Widgets&, int questId, float scale);
std::string npcName(int npcId);
