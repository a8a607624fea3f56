// Instances: the stages of the story, and what the hero fights through for himself.
#pragma once
#include <string>
#include <string_view>

#include "engine/ref.h"

NodeRef UI_MainFB(int mainChapter = 1);
// A quest leads to a stage: its chapters open there, with a mark.
struct StageWanted {
  int main, subIndex, stage;
};
NodeRef UI_MainFB(const StageWanted&);

// The stages of a sub-chapter, on one of them.
NodeRef UI_SubFB(int main, int subIndex, int stage = 0);

// A reward for the spirits that a sub-chapter has earned: its place, from 1, what he has, and what it asks for.
NodeRef UI_FB_LingQiReward(int subId, int place, int spirits, int threshold);

NodeRef UI_EliteFB(int mainChapter);
NodeRef UI_EliteFB_DropShow(int onlyId);  // what a stage can give

NodeRef UI_FBLianZhan_Enter();  // the dungeon of long streaks

NodeRef UI_EndlessAbyss();
NodeRef UI_JiaLanReward();  // what the tokens of the Jialan temple can be exchanged for

NodeRef UI_InhibitDemonTower();       // the tower
NodeRef UI_InhibitDemonTower_Tips();  // its floors are swept

void showDefeat(int seconds = 10);  // leads out of an instance after so many, or to what makes the hero stronger

// The camera flies over an instance before the fight. A tap ends it.
NodeRef UI_CGCamera(int instance);
void CloseUI_CGCamera();
// Somebody speaks in a scene. Name and words are markup; the face is a file of the portraits.
NodeRef UI_CG_DLG(const std::string& name, const std::string& words, std::string_view face);
void CloseUI_CG_DLG();
