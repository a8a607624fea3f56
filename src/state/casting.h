// Which skill the hero uses, when fighting.cpp lets him.
#pragma once
#include "base/roles.h"
#include "state/skills.h"

int reach();  // of his blows, in steps
bool isGain(const SkillRecord&);  // it helps, and is for no foe
void cast(const SkillRecord&, const Role& target);  // nobody: before him

void arm(int skill);  // it goes with his next blow
// With the armed skill, or one that takes the place of a plain blow (any in an automatic fight), or else a plain blow. False:
// none is ready.
bool strike(const Role& foe, bool automatic);

// While he stands, shields and the like are cast again as soon as they have gone; poison only if he fights or
// the player has selected a foe.
bool renewsWhatLasts(bool fights);
const SkillRecord* fireWallReady();  // for a tap on the ground; nothing if he may not cast it so
