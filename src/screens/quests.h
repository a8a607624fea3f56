// Quests, daily missions and achievements.
#pragma once
#include <vector>

#include "engine/ref.h"
#include "world/roles.h"

struct Reward;

struct DailyTasks {
  int done = 0, open = 0;
};
DailyTasks g_GetDailyMisstionNum();
NodeRef GetUI_HeroStory();  // the screen of the story that a new hero plays through; nothing at other times

bool g_getDailyMissitionState();  // whether there is still a mission to do or a reward to claim today

// The bar that fills while the hero gathers something. It doesn't close at the end; the caller has to close it.
NodeRef UI_MissonCollection(double seconds);
void CloseUI_MissonCollection();

NodeRef UI_LoopMissionMulti(const Role& npc);  // the reward of a finished ring quest, single, double or triple
// How many times the reward of a finished ring quest is claimed automatically, if the hero can pay for it; 0: the player is
// asked.
void setRingClaim(int times);
int ringClaim();
bool claimRingByItself(const Role& npc);
std::vector<Reward> ringRewards();  // what the present ring quest gives besides experience

NodeRef UI_MissionFirst();  // welcomes a new hero and sends him to his first quest

NodeRef UI_DailyMission();  // the daily missions and their reward boxes
void CloseUI_DailyMission();

NodeRef UI_WeekMission();   // the goals of this week
NodeRef UI_StageWeapon();   // goals that bring a new weapon at each stage of the hero's career
NodeRef openWelcomeBack();  // goals for a hero who has come back after a long absence

NodeRef UI_MissionMain();  // the quest log
