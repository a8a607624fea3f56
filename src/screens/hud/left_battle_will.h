#pragma once
#include "base/widgets.h"

// Draws the hero's battle will beside the quest box: a bar, and the stage of his awakening.
void drawBattleWill(const Widgets& hud);
