#pragma once
#include "base/widgets.h"

// The hero's battle will beside the quest box: a bar that fills, and the stage of his awakening.
void drawBattleWill(const Widgets& hud);
