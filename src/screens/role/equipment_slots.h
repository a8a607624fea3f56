// The slots around the hero's figure, with the equipment that he wears.
#pragma once
#include <utility>
#include <vector>

#include "base/widgets.h"

void wireSlots(const Widgets& panel);
void drawSlots(const Widgets& panel);
std::vector<std::pair<int, NodeRef>> wearSlots(const Widgets& panel);  // the slots, each with its position
