// The third view of what the hero wears: the king's equipment, slot by slot.
#pragma once
#include <utility>
#include <vector>

#include "base/widgets.h"
#include "state/items.h"

void wireKingSlots(const Widgets& panel);
void drawKingSlots(const Widgets& panel);
std::vector<std::pair<int, NodeRef>> kingWearSlots(const Widgets& panel);  // by their positions
