// The hero's mount, fight soul, fashion and partner.
#pragma once
#include "base/screen_stack.h"

NodeRef UI_Mounts();
void CloseUI_Mounts();
NodeRef UI_FashionMain();
NodeRef UI_AttrTrain(int type);  // `type` 1 trains the hero's wings, 2 his mount
void CloseUI_AttrTrain();
// Exchanges essences for gear. `kind` is ITEM_TYPE_MOUNTEQUIP or ITEM_TYPE_FIGHTSOUL.
NodeRef UI_MountExchange(int kind);

NodeRef UI_Partner_Skill(int slot);  // teaches the partner a skill in a free slot, or raises or removes the one in it
NodeRef UI_Partner_SkillPreview();   // lists all skills that partners can learn, by tiers
