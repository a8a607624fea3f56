// Instances: the stages of the story, elite stages, the tower and other dungeons.
#pragma once
#include <string>
#include <string_view>

#include "engine/ref.h"

NodeRef UI_MainFB(int mainChapter = 1);
// A stage that a quest asks for: its chapter opens, and a mark points at the stage.
struct StageWanted {
  int main, subIndex, stage;
};
NodeRef UI_MainFB(const StageWanted&);

// Lists the stages of a sub-chapter, with one of them selected.
NodeRef UI_SubFB(int main, int subIndex, int stage = 0);

// A reward for the spirits that the hero has collected in a sub-chapter. `place` counts the sub-chapter's rewards from 1,
// `spirits` is what the hero has, and `threshold` what the reward asks for.
NodeRef UI_FB_LingQiReward(int subId, int place, int spirits, int threshold);

NodeRef UI_EliteFB(int mainChapter);
NodeRef UI_EliteFB_DropShow(int onlyId);  // lists what a stage can drop

NodeRef UI_FBLianZhan_Enter();  // the entrance of the killing-streak dungeon

NodeRef UI_EndlessAbyss();
NodeRef UI_JiaLanReward();  // the exchange for the tokens of the Jialan temple

NodeRef UI_InhibitDemonTower();       // the demon tower
NodeRef UI_InhibitDemonTower_Tips();  // says for a moment that the tower is swept

void showDefeat(int seconds = 10);  // after a defeat: suggests how to get stronger, and leaves the instance after this time

// Moves the camera over an instance before the fight. A tap ends the flight.
NodeRef UI_CGCamera(int instance);
void CloseUI_CGCamera();
// Shows what a character says in a scene. `name` and `words` are markup, `face` is a file name among the portraits.
NodeRef UI_CG_DLG(const std::string& name, const std::string& words, std::string_view face);
void CloseUI_CG_DLG();
