// Select one target in view after the other, the nearest first.
#pragma once

void selectNextFoe();  // hostile players
void selectNextMonster();
