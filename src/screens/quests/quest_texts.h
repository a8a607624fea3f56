// What the quest screens have in common.
#pragma once
#include <array>
#include <string>

#include "base/widgets.h"

// What a quest's hand-in brings: three resources and four items at most, an icon in each slot.
using QuestSlots = std::array<int, 7>;
inline constexpr QuestSlots npcSlots{6105, 43244, 24642, 6040, 47596, 3, 4};  // of the dialog with an NPC
void showQuestRewards(const Widgets&, const QuestSlots& slots, int questId);
std::string npcName(int npcId);
