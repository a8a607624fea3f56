// Updates the icons of the top bar that show present and coming events, with their remaining times.
#pragma once
#include "screens/hud/top_board.h"

void tellEvents(const Widgets& bar, TopBoard& board);
