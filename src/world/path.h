// Finds ways across a map.
#pragma once
#include <vector>

// A cell of a map: x to the right, y downwards. -1 is no cell.
struct MapCell {
  int x = -1, y = -1;
  bool operator==(const MapCell&) const = default;
};

int steps(MapCell from, MapCell to);  // the distance if nothing is in the way
// Directions go in steps of 45 degrees: 0 is y - 1, 2 is x + 1.
int directionTo(MapCell from, MapCell to);
MapCell beside(MapCell, int direction);

// Which cells of a square map can be walked on. A step leads to one of the eight cells around, but never between two blocked ones
// that touch at their corners.
class WalkGrid {
 public:
  WalkGrid() = default;
  WalkGrid(int side, const std::vector<bool>& blocked);  // row by row from the top

  bool free(MapCell cell) const { return contains(cell) && regionOf[index(cell)] != 0; }
  // The cells of the shortest way, without `from`. If `to` can't be reached, the way leads to the nearest cell that can.
  std::vector<MapCell> path(MapCell from, MapCell to) const;

 private:
  // The free cells of a small square that are connected within it.
  struct Region {
    MapCell middle;
    int area = 0;  // regions of the same area can be reached from each other
    std::vector<int> neighbours;
  };

  bool contains(MapCell cell) const { return cell.x >= 0 && cell.y >= 0 && cell.x < side && cell.y < side; }
  // Indexes include a border of blocked cells around the map, so that steps needn't be checked against the map's edge.
  int index(MapCell cell) const { return ((cell.y + 1) << widthBits) + cell.x + 1; }
  MapCell cell(int index) const { return {(index & (width - 1)) - 1, (index >> widthBits) - 1}; }
  // `along` and `across` are the index differences of the step within its row and between rows.
  bool passable(int from, int along, int across) const {
    return regionOf[from + along + across] && (regionOf[from + along] || regionOf[from + across]);
  }
  void findRegions();
  void connectRegions();
  MapCell nearest(MapCell wanted, MapCell from) const;

  int side = 0, widthBits = 1, width = 2;
  std::vector<int> regionOf;    // by cell; 0 is blocked
  std::vector<Region> regions;  // from 1
};
