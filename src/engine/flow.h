// Arranges its children in a row, a column or a grid. After a child has been shown, hidden, resized, added or removed, it does so
// again by itself: before the next frame, and before any position is asked for.
#pragma once
#include "engine/node.h"

class Flow : public Node {
 public:
  enum class Direction : std::uint8_t { row, column };
  enum class Place : std::uint8_t { start, middle, end, spread };  // start: left or top

  Direction direction = Direction::row;
  Place along = Place::middle;   // where the children stand in the flow's direction if there is room left
  Place across = Place::middle;  // and across it
  float gap = 16;
  int columns = 0;  // of a grid; its cells are as large as the largest child

  // Places the visible children now. A flow without a size of its own takes the size of its content.
  void arrange() override;
  bool fitsWidth = true, fitsHeight = true;

  Held<Node> clone() const override;

 protected:
  void contentChanged() override { arrangeSoon(); }
  void sizeChanged() override { arrangeSoon(); }

 private:
  void arrangeGrid(const std::vector<Node*>&);
};
