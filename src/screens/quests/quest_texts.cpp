/*
 * Turns a quest's rewards into item cells on a given screen, and an NPC's id into the name to
 * show.
 */
#include "screens/quests/quest_texts.h"

#include "base/tables.h"
#include "base/text.h"
#include "screens/kit/reward_row.h"
#include "screens/kit/slots.h"
#include "state/quests.h"
#include "world/roles.h"

void showQuestRewards(const Widgets& screen, int questId, float scale) {
  std::vector<Reward> rewards;
  // The rewards depend on the hero's job, so they are looked up at each call.
  for (const auto& [item, count] : questRewards(questId, PlayerPool.getHero()->job))
    rewards.push_back({item, static_cast<double>(count)});
  g_InitItemCell(screen, {.slots = inRow("reward", questSlots), .scale = scale}, rewards);
}

std::string npcName(int npcId) { return std::string(shownName(mydb_npcgen_tbl[npcId]["NpcName"])); }
