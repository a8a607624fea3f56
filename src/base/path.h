// Finds the way across a map.
#pragma once
#include <cstdint>
#include <vector>

// A cell of a map: x to the right, y downwards. -1 is no cell.
struct MapCell {
  int x = -1, y = -1;
  bool operator==(const MapCell&) const = default;
};

// Which cells of a square map can be walked on. A step leads to one of the eight cells around, but never between
// two blocked ones that touch at their corners.
class WalkGrid {
 public:
  WalkGrid() = default;
  WalkGrid(int side, const std::vector<bool>& blocked);  // row by row from the top

  bool free(MapCell) const;
  // The cells to walk, each beside the one before, `from` left out. Where `to` can't be reached, they lead to
  // the cell nearest to it that can.
  std::vector<MapCell> path(MapCell from, MapCell to) const;

 private:
};
