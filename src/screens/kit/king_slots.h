// The slots of the king's equipment, one of the views of the role panel.
#pragma once
#include <utility>
#include <vector>

#include "base/widgets.h"
#include "state/items.h"

void wireKingSlots(const Widgets& panel);
void drawKingSlots(const Widgets& panel);
std::vector<std::pair<int, NodeRef>> kingWearSlots(const Widgets& panel);  // equipment positions with their slots
