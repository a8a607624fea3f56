// Chooses and casts the hero's skills. fighting.cpp decides when.
#pragma once
#include "state/skills.h"
#include "world/roles.h"

int reach();                                        // how many steps away the hero can hit a foe
bool isGain(const SkillRecord&);                    // whether the skill helps the hero or a friend
bool checkMana(const SkillRecord&);                 // whether the hero has the mana; if not, the player is told
void cast(const SkillRecord&, const Role& target);  // without a target: on the cell in front of the hero

void arm(int skill);  // the skill will replace the hero's next attack
// Attacks with the armed skill, or else with a skill that replaces the plain attack (in an automatic fight, with any skill), or
// else with the plain attack. False: none is ready.
bool strike(const Role& foe, bool automatic);

// Casts shields and other lasting skills again when their effect has ended and the hero stands still. Poison is only renewed if
// he fights or the player has selected a foe. Returns whether a skill was cast.
bool renewsWhatLasts(bool fights);
const SkillRecord* fireWallReady();  // for a tap on the ground; nullptr: it isn't ready, or not to be cast automatically
