// The dragon ridge, a cross-server map on which most other features are locked.
#pragma once
#include "engine/ref.h"
#include "world/roles.h"

// Returns whether the hero is on the ridge, and in that case tells the player that the feature is locked.
bool g_ShieldFunc_MoLongLing();
bool g_BackNormalCity_ClickMoLongFuncIcon();  // on the ridge, offers to go back to town and returns true
void leaveRidge();                            // walks the hero to the NPC who takes him back to town

NodeRef UI_MoLongLing_Loading(bool entering);  // shows the journey to the ridge or back, and then asks the server for it

// The content of the quest tracker while the altars are open. `page` is 5 on the blood road and 6 at an altar.
NodeRef UI_MoLongLing_FuBenCell(int page);
void CloseUI_MoLongLing_FuBenCell();

NodeRef UI_MoLongLing_BossInfo();  // lists when the bosses of the ridge return

NodeRef UI_MoLongLing_MissionReward(const Role& npc);  // the reward of a finished ring quest, single, double or triple

// The ridge's page in the cross-server hub. Only the hub opens and closes it.
NodeRef UI_AcrossServer_Project();
void CloseUI_AcrossServer_Project();
