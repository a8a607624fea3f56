// Quests, daily missions and achievements.
#pragma once
#include "engine/ref.h"

struct DailyTasks {
  int done = 0, open = 0;
};
DailyTasks g_GetDailyMisstionNum();
NodeRef GetUI_HeroStory();  // the story that a new character plays through, while it is open

bool g_getDailyMissitionState();  // the day still holds a mission to do or a reward to claim

void CloseUI_MissonCollection();  // the bar that fills while the hero gathers

NodeRef UI_DailyMission();  // everyday tasks and their reward boxes
void CloseUI_DailyMission();

NodeRef UI_MissionMain();  // the quest log
