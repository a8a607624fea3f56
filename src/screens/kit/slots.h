// Collects the widgets of a row, for functions that take a list of them.
#pragma once
#include <vector>

#include "engine/tag.h"

inline std::vector<Tag> inRow(Tag first, int count) {
  std::vector<Tag> row;
  for (int i = 0; i < count; ++i) row.push_back(nth(first, i));
  return row;
}
