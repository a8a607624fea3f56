// What opens from the bar at the bottom, and what it offers to that.
#pragma once
#include "engine/ref.h"

NodeRef UI_Forge_EnterNew();  // the menu of all that makes the hero's equipment better
bool GetVisibleUI_Forge_EnterNew();
bool offersDevelopment();  // the hero can use any of it by now
bool hasDevelopmentDot();

NodeRef UI_RoleInfoAll_EnterNew();  // the menu of the character's own screens
bool hasRoleMenuDot();
NodeRef UI_SociallyInfo_EnterNew();  // letters, friends, team and guild
bool hasSocialDot();
NodeRef UI_BagAll_Enter();  // the ways into the bag
NodeRef UI_OtherInfoAll_EnterNew();  // settings and rankings

void openRolePanel();  // unless he is where that isn't allowed

NodeRef UI_NearbyPlayers();  // nothing when nobody is there

// Whether the development button may tell which inscriptions hold the hero's next level back.
void g_setInscriptionShow(bool show);
