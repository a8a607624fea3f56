// Effects drawn by code, for frame animations whose pictures are missing.
#pragma once
#include "engine/frames.h"

// Rings of light that run outwards, turning rays, and sparks.
Held<Moving> burst(Size, float seconds);
// Two trails of sparks that circle each other in a pulsing glow. The clip is half a turn long and repeats without a seam. At
// sizes smaller than a button it only pulses.
Held<Moving> circlingGlow(Size, float seconds);
