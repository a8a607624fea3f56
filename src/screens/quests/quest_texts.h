// What the quest screens have in common.
#pragma once
#include <string>

#include "base/widgets.h"

// What a quest's hand-in brings: three resources and four items at most, an icon in each of the slots
// "reward0" to "reward6".
inline constexpr int questSlots = 7;
void showQuestRewards(const Widgets&, int questId, float scale);
std::string npcName(int npcId);
