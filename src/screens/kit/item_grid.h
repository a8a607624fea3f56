// Shows items in a grid, of which one is chosen.
//   showItemGrid(list(37761), items, chosen, [this](const ItemRecord& item) { choose(item); });
#pragma once
#include <functional>

#include "base/widgets.h"
#include "state/items.h"

void showItemGrid(ListView, const Items&, std::int64_t chosen, std::function<void(const ItemRecord&)> choose,
                  int cells = 0);  // the least number of cells; those without an item are empty
