// The ball below the map box: it fills with the experience that the hero's hunts gather.
#pragma once
#include "base/widgets.h"

inline constexpr int beadBall = 27601;

void drawBead(const Widgets& hud);
void openBead();  // or says why it stays closed
