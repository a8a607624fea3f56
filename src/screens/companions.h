// The hero's mount, fight soul, fashion and partner.
#pragma once
#include "base/screen_stack.h"

NodeRef UI_Mounts();
void CloseUI_Mounts();
NodeRef UI_FashionMain();
NodeRef UI_AttrTrain(int type);  // 1 trains his wings, 2 his mount
void CloseUI_AttrTrain();
// Gear for essences: ITEM_TYPE_MOUNTEQUIP or ITEM_TYPE_FIGHTSOUL.
NodeRef UI_MountExchange(int kind);

NodeRef UI_Partner_Skill(int slot);  // learns a skill there, or changes the one that it holds
NodeRef UI_Partner_SkillPreview();   // all skills by their tiers
