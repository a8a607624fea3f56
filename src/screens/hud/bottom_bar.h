// The menus that open from the HUD's bottom bar, and the red dots of their buttons.
#pragma once
#include "engine/ref.h"

NodeRef UI_Forge_EnterNew();  // the menu of features that improve the hero's equipment
bool GetVisibleUI_Forge_EnterNew();
bool offersDevelopment();  // whether any feature of that menu is open to the hero
bool hasDevelopmentDot();

NodeRef UI_RoleInfoAll_EnterNew();  // the menu of the character's own screens
bool hasRoleMenuDot();
NodeRef UI_SociallyInfo_EnterNew();  // the menu of letters, friends, team and guild
bool hasSocialDot();
NodeRef UI_BagAll_Enter();           // the menu that leads to all items, goods or equipment
NodeRef UI_OtherInfoAll_EnterNew();  // the menu of settings and rankings

void openRolePanel();  // does nothing during the hero's story, nor in a siege unless the hero is in a camp

NodeRef UI_NearbyPlayers();  // a list of the other players in view; nothing if there are none

// Shows or hides the hint at the development button that an inscription page can't be used yet (kit/inscription_hint.h).
void g_setInscriptionShow(bool show);
