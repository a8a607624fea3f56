// Reads reward lists of the tables.
#pragma once
#include <string_view>
#include <vector>

#include "base/random.h"
#include "base/text.h"
#include "practice/belongings.h"

// Reads items with their counts, like "701001-500|801006-3". An item without a count comes once. Some tables join an item and its
// count with a colon.
inline std::vector<Stack> stacksOf(std::string_view list, std::string_view joiner = "-") {
  std::vector<Stack> stacks;
  for (const Cell entry : Split(list, "|"))
    if (const Pieces parts = Split(entry, joiner); int(parts[0]))
      stacks.push_back({parts[0], parts.size() > 1 ? parts[1].integer() : 1});
  return stacks;
}
