// Quests, daily missions and achievements.
#pragma once
#include <vector>

#include "base/roles.h"
#include "engine/ref.h"

struct Reward;

struct DailyTasks {
  int done = 0, open = 0;
};
DailyTasks g_GetDailyMisstionNum();
NodeRef GetUI_HeroStory();  // the story that a new character plays through, while it is open

bool g_getDailyMissitionState();  // the day still holds a mission to do or a reward to claim

// The bar that fills while the hero gathers. Whoever opens it closes it.
NodeRef UI_MissonCollection(double seconds);
void CloseUI_MissonCollection();

NodeRef UI_LoopMissionMulti(const Role& npc);  // what a finished ring gives, up to three times
// How many times a finished ring is claimed by itself, as far as he can pay for it; 0: the player is asked.
void setRingClaim(int times);
int ringClaim();
bool claimRingByItself(const Role& npc);
std::vector<Reward> ringRewards();               // merit and an item that the present ring gives besides experience

NodeRef UI_MissionFirst();  // greets a new hero, and sends him to his first quest

NodeRef UI_DailyMission();  // everyday tasks and their reward boxes
void CloseUI_DailyMission();

NodeRef UI_WeekMission();   // goals of the week
NodeRef UI_StageWeapon();   // a weapon for each stage of a career
NodeRef openWelcomeBack();  // gifts for heroes who were away for long

NodeRef UI_MissionMain();  // the quest log
