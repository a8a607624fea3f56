// What the hero wears, around his figure.
#pragma once
#include "base/widgets.h"

void wireSlots(const Widgets& panel);
void drawSlots(const Widgets& panel);
