// The third view of what the hero wears: the king's equipment, slot by slot.
#pragma once
#include <utility>
#include <vector>

#include "base/widgets.h"
#include "state/items.h"

void wireKingSlots(const Widgets& panel);
void drawKingSlots(const Widgets& panel);
std::vector<std::pair<int, NodeRef>> kingWearSlots(const Widgets& panel);  // by their positions

Items kingClothing();   // all that he wears of it
Items everydayClothing();  // what he wears else, under the pieces of the king's that he wants to be seen
