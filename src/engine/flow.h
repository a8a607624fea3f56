// Places its children in a row, a column or a grid, so that nothing has to be placed by eye. It does so anew by itself
// once one has been shown, hidden, resized, added or removed: before the next frame, and before anybody asks where
// something stands.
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

  // Places the visible children now. A flow without a size of its own takes that of its content.
  void arrange() override;
  bool fitsWidth = true, fitsHeight = true;

  Held<Node> clone() const override;

 protected:
  void contentChanged() override { arrangeSoon(); }
  void sizeChanged() override { arrangeSoon(); }

 private:
  void arrangeGrid(const std::vector<Node*>&);
};
