// What pages have in common that make something grow: what it gives now and at its next level, and what the step
// costs.
#pragma once
#include <cstdint>
#include <optional>

#include "base/widgets.h"
#include "state/attributes.h"

// One row for each attribute: its name, its value, and, while there is a next level, an arrow and what it will be.
void showGrowth(ListView rows, const Attributes& now, const std::optional<Attributes>& next);

// An icon and a text that says how many are needed of how many there are, red when they are short. A tap on the icon
// tells where to get more.
struct CostLine {
  int icon, text;
};
// Whether the player has enough.
bool showCost(const Widgets&, CostLine, int itemId, std::int64_t needed);
std::int64_t heldOf(int itemId);  // money too
