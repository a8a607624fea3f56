// What the hero does next. The player's last order comes first, until it is done: a way, a foe, a skill.
// Whom the player selects, by a tap or otherwise, stays selected until he is dead or gone or another is chosen. An
// automatic fight turns to him, if he is hostile; a friend gets what helps him while the hero fights others.
// After that he renews the skills that last, and fights if automatic fighting is on.
#pragma once
#include "base/roles.h"

// He casts the skill of a slot as soon as he can, and stops walking for it, or goes near enough to a foe.
// Only the last request counts, but one for the rage skill stays. Some skills go with his next attack in
// place of a cast of their own.
void UseSkill_Player(int slot);

// Sent here to fight, he begins by himself. For nobody does he leave the place, before the player leads him elsewhere. But on a
// battleground, where there is nothing else to do, he fights whoever is there.
void fightHere();
inline int battlegrounds = 0;  // where he is: the panels beside the map count them

RoleRef<Role> presentFoe();  // whom he strikes, or would with his next blow, if anybody has been chosen

// Whom automatic fighting would attack now, also while it is held or off; 0 none.
int GetAutoSeletedTarget();

// What lies near enough for him to fetch, and may be taken by him; 0 nothing does.
int G_PickUpItem();
