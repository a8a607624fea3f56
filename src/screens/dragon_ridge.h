// The dragon ridge, a map whose visitors have to leave most other things alone.
#pragma once
#include "base/roles.h"
#include "engine/ref.h"

// True while the hero is on it; the player is then told so.
bool g_ShieldFunc_MoLongLing();
bool g_BackNormalCity_ClickMoLongFuncIcon();  // offers the way back to town
void leaveRidge();                            // goes it

NodeRef UI_MoLongLing_Loading(bool entering);  // the way there and back takes two seconds

// What the quest tracker shows on the ridge's other maps: page 5 the blood road, 6 an altar.
NodeRef UI_MoLongLing_FuBenCell(int page);
void CloseUI_MoLongLing_FuBenCell();

NodeRef UI_MoLongLing_BossInfo();  // when its bosses come again

NodeRef UI_MoLongLing_MissionReward(const Role& npc);  // what a finished ring of the ridge gives, up to three times

// The ridge's page of the cross-server hub, which places it, shows and hides it.
NodeRef UI_AcrossServer_Project();
void CloseUI_AcrossServer_Project();
