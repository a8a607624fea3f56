// Rows that each wait for an answer of the player. When one has it the next moves up, and the second half of a double
// tap isn't meant for that.
//   moving.up(widget("requests"), waiting.size());  // before they are drawn
#pragma once
#include <utility>

#include "engine/sight.h"

class MovingRows {
 public:
  void up(const NodeRef& list, std::size_t rows) {
    if (std::exchange(listed, rows) > rows) comesIntoSight(*list);
  }

 private:
  std::size_t listed = 0;
};
