// What the hero does next. The player's last order comes first, until it is done: a way, a foe, a skill.
// After that he renews the skills that last, and fights if automatic fighting is on.
#pragma once

// He casts the skill of a slot as soon as he can, and stops walking for it, or goes near enough to a foe.
// Only the last request counts, but one for the rage skill stays. Some skills go with his next attack in
// place of a cast of their own.
void UseSkill_Player(int slot);

// The monster that automatic fighting would attack now, also while it is held or off; 0 none.
int GetAutoSeletedTarget();

// What lies near enough for him to fetch, and may be taken by him; 0 nothing does.
int G_PickUpItem();
