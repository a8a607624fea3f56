// For the window that shows the smashing of a golden egg.
#pragma once

bool isEggBeingSmashed();          // whether the window is open
void g_UpdateLotteryEgg_Scroll();  // called when it closes: shows the prize, and the tier whose eggs can be smashed now
