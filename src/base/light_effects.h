// Drawn with lights: effects whose pictures are missing.
#pragma once
#include "engine/frames.h"

// Rings of light run outwards, rays turn, sparks fly.
Held<Moving> burst(Size, float seconds);
// Two trails of sparks circle each other in a glow that breathes: half a turn, which joins on to itself. What
// is smaller than a button only breathes.
Held<Moving> circlingGlow(Size, float seconds);
