// Places its children in a row, a column or a grid, so that nothing has to be placed by eye.
#pragma once
#include "engine/node.h"

class Flow : public Node {
 public:
  enum class Direction : std::uint8_t { row, column };
  enum class Place : std::uint8_t { start, middle, end, spread };  // start: left or top

  Direction direction = Direction::row;
  Place along = Place::middle;   // where the children stand when there is room left
  Place across = Place::middle;  // beside each other: higher or lower; below each other: left or right
  float gap = 16;
  int columns = 0;  // of a grid; its cells are as large as the largest child

  // Places the visible children anew; called after one has been shown, hidden or resized. A flow without a size
  // of its own takes that of its content.
  void arrange();
  bool fitsWidth = true, fitsHeight = true;

  Held<Node> clone() const override;

 private:
  void arrangeGrid(const std::vector<Node*>&);
};
