// What the start screens have in common.
#pragma once
#include "base/widgets.h"

// The painting behind them, with flames in its two braziers.
void preparePainting(const Widgets& screen);

// The game's name, its version, and the notices that the law asks for.
void writeTitle(const Widgets& screen);
