// What the tiers of golden eggs and the smashing of one know of each other.
#pragma once

void g_UpdateLotteryEgg_Scroll();  // to the tier whose eggs can be smashed
