// What the hero wears, around his figure.
#pragma once
#include <utility>
#include <vector>

#include "base/widgets.h"

void wireSlots(const Widgets& panel);
void drawSlots(const Widgets& panel);
std::vector<std::pair<int, NodeRef>> wearSlots(const Widgets& panel);  // by their positions
