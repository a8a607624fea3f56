// Guides that show the player what to tap, step by step.
#pragma once

void PlayGuide(int number, bool masked);  // masked: other taps are ignored until the guide ends
