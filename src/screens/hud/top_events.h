// What is on and what comes next: the icons of the top bar count down to it.
#pragma once
#include "screens/hud/top_board.h"

void tellEvents(const Widgets& bar, TopBoard& board);
