// For the window that shows the smashing of a golden egg.
#pragma once

void g_UpdateLotteryEgg_Scroll();  // scrolls to the tier whose eggs can be smashed
