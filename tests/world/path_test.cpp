/*
 * Tests the way search of WalkGrid against a plain one that visits every cell within reach. Both
 * get the same random maps: each way must consist of allowed steps, end as near to the goal as one
 * can come, and be hardly longer than the shortest. The second test uses small fixed maps, for a
 * start inside a wall and for maps without a free cell.
 */
#include "world/path.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <queue>
#include <random>

namespace {

// The results of a simple and slow search: the shortest ways from one cell to all others, in steps that cost 5 and 7.
struct Ways {
  static constexpr int none = 1 << 30;

  Ways(int side, const std::vector<bool>& blocked, MapCell from) : side(side), blocked(blocked) {
    lengths.assign(side * side, none);
    // The queue hands out its greatest pair first, so lengths are negated: -5 comes before -12.
    std::priority_queue<std::pair<int, int>> open;
    open.push({0, from.y * side + from.x});
    lengths[from.y * side + from.x] = 0;
    while (!open.empty()) {
      const auto [length, here] = open.top();
      open.pop();
      // A cell is queued again when a shorter way to it is found; its older, longer entry is
      // skipped here.
      if (-length > lengths[here]) continue;
      for (int direction = 0; direction < 8; ++direction) {
        const MapCell cell{here % side, here / side}, next = beside(cell, direction);
        if (!steppable(cell, next)) continue;
        const int longer = lengths[here] + cost(cell, next);
        if (longer >= lengths[next.y * side + next.x]) continue;
        lengths[next.y * side + next.x] = longer;
        open.push({-longer, next.y * side + next.x});
      }
    }
  }

  bool free(MapCell cell) const {
    return cell.x >= 0 && cell.y >= 0 && cell.x < side && cell.y < side && !blocked[cell.y * side + cell.x];
  }
  bool steppable(MapCell from, MapCell to) const {
    // A diagonal step must not squeeze between two blocked cells: (1, 1) to (2, 2) needs (1, 2) or
    // (2, 1) to be free. In a straight step one of these two is the target itself, so nothing more
    // is asked.
    return free(to) && steps(from, to) == 1 && (free({from.x, to.y}) || free({to.x, from.y}));
  }
  static int cost(MapCell from, MapCell to) { return from.x != to.x && from.y != to.y ? 7 : 5; }
  int to(MapCell cell) const { return lengths[cell.y * side + cell.x]; }

  int side;
  // Only a reference, so the vector must outlive this object.
  const std::vector<bool>& blocked;
  std::vector<int> lengths;
};

TEST(Path, IsWalkableAndNearlyTheShortestOnAnyMap) {
  std::mt19937 random(1);
  double walked = 0, shortest = 0;
  for (int map = 0; map < 150; ++map) {
    const int side = 4 + static_cast<int>(random() % 50);
    const unsigned obstacles = random() % 55;
    std::vector<bool> blocked(side * side);
    for (auto&& cell : blocked) cell = random() % 100 < obstacles;
    const MapCell from{static_cast<int>(random() % side), static_cast<int>(random() % side)};
    blocked[from.y * side + from.x] = false;
    const Ways ways(side, blocked, from);
    const WalkGrid grid(side, blocked);
    for (int test = 0; test < 200; ++test) {
      const MapCell to{static_cast<int>(random() % side), static_cast<int>(random() % side)};
      int length = 0;
      MapCell at = from;
      for (const MapCell next : grid.path(from, to)) {
        ASSERT_TRUE(ways.steppable(at, next)) << "map " << map;
        length += Ways::cost(at, next);
        at = next;
      }
      // If the goal can't be reached, the way has to end at the nearest cell that can be.
      int nearest = side;
      for (int cell = 0; cell < side * side; ++cell)
        if (ways.lengths[cell] < Ways::none) nearest = std::min(nearest, steps({cell % side, cell / side}, to));
      ASSERT_EQ(steps(at, to), nearest) << "map " << map;
      walked += length;
      shortest += ways.to(at);
      // A single way may take 80 where 40 is the shortest, but the sum over all maps must stay
      // within 1% of the shortest.
      ASSERT_LE(length, ways.to(at) * 1.5 + 20) << "map " << map;
    }
  }
  EXPECT_LT(walked, shortest * 1.01);
}

TEST(Path, LeadsOutOfAWallAndNowhereOnAClosedMap) {
  // The start is blocked and the goal lies outside the map: the way crosses the blocked (2, 2) to
  // reach the free cells.
  const WalkGrid grid(5, {1, 1, 1, 1, 1,  //
                          1, 1, 1, 1, 1,  //
                          1, 1, 1, 0, 0,  //
                          1, 1, 1, 0, 0,  //
                          1, 1, 1, 1, 1});
  EXPECT_EQ(grid.path({1, 2}, {9, -4}), (std::vector<MapCell>{{2, 2}, {3, 2}, {4, 2}}));
  EXPECT_TRUE(WalkGrid(2, {1, 1, 1, 1}).path({0, 0}, {1, 1}).empty());
  EXPECT_TRUE(WalkGrid().path({0, 0}, {1, 1}).empty());
}

}  // namespace
