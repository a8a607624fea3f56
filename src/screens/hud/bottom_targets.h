// The player selects those in view one after the other, the nearest first, without a look at the world.
#pragma once

void selectNextFoe();      // hostile players
void selectNextMonster();
