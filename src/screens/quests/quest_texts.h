// What the quest screens have in common.
#pragma once
#include <array>
#include <string>

#include "base/widgets.h"

// What a quest's hand-in brings, one icon in each of the five slots.
void showQuestRewards(const Widgets&, const std::array<int, 5>& slots, int questId);
std::string npcName(int npcId);
