#include "world/path.h"

#include <algorithm>
#include <array>
#include <bit>
#include <cmath>
#include <cstdlib>
#include <limits>
#include <utility>

// Ways are found in two steps: first from region to region, then from cell to cell within those regions and their neighbours. So
// a long way around a river costs little more than open ground.

namespace {

constexpr int straight = 5, diagonal = 7;  // the cost of a step
constexpr int squareSide = 8;              // the map is divided into squares of this size; a region lies within one of them
constexpr int unknown = -1;                // a region that hasn't been numbered yet

int distance(MapCell a, MapCell b) {
  const int x = std::abs(a.x - b.x), y = std::abs(a.y - b.y);
  return straight * std::max(x, y) + (diagonal - straight) * std::min(x, y);
}

// An A* search over numbered nodes. Returns the nodes after the start up to the goal, or none if there is no way.
// `neighbours(node, reach)` calls reach(next, cost of the step).
std::vector<int> shortestWay(std::size_t nodes, int start, int goal, auto neighbours, auto estimate) {
  struct Visit {
    int cost = std::numeric_limits<int>::max(), from = -1;
  };
  struct Open {
    int node, cost;
  };
  // These buffers are reused by all searches; each search resets what it has changed.
  static std::vector<Visit> visits;
  static std::vector<int> seen;
  static std::array<std::vector<Open>, 1024> open;  // a ring of buckets by estimated length, larger than any single step
  if (visits.size() < nodes) visits.resize(nodes);

  std::size_t waiting = 0, now = estimate(start);
  const auto reach = [&](int node, int from, int cost) {
    Visit& visit = visits[node];
    if (visit.cost <= cost) return;
    if (visit.from < 0) seen.push_back(node);
    visit = {cost, from};
    open[(cost + estimate(node)) % open.size()].push_back({node, cost});
    ++waiting;
  };
  reach(start, start, 0);
  while (waiting) {
    std::vector<Open>& nearest = open[now % open.size()];
    if (nearest.empty()) {
      ++now;
      continue;
    }
    const auto [node, cost] = nearest.back();
    nearest.pop_back();
    --waiting;
    if (node == goal) break;
    if (cost == visits[node].cost) neighbours(node, [&](int next, int step) { reach(next, node, cost + step); });
  }
  std::vector<int> way;
  if (visits[goal].from >= 0)
    for (int node = goal; node != start; node = visits[node].from) way.push_back(node);
  std::reverse(way.begin(), way.end());
  for (const int node : seen) visits[node] = {};
  seen.clear();
  for (std::vector<Open>& rest : open) rest.clear();
  return way;
}

}  // namespace

int steps(MapCell from, MapCell to) { return std::max(std::abs(to.x - from.x), std::abs(to.y - from.y)); }

int directionTo(MapCell from, MapCell to) {
  return static_cast<int>(std::lround(std::atan2(to.x - from.x, from.y - to.y) / 0.78539816)) & 7;
}

MapCell beside(MapCell cell, int direction) {
  constexpr MapCell around[] = {{0, -1}, {1, -1}, {1, 0}, {1, 1}, {0, 1}, {-1, 1}, {-1, 0}, {-1, -1}};
  const MapCell step = around[direction & 7];
  return {cell.x + step.x, cell.y + step.y};
}

WalkGrid::WalkGrid(int side, const std::vector<bool>& blocked)
    : side(side), widthBits(std::bit_width(side + 1u)), width(1 << widthBits), regionOf(width * (side + 2)) {
  for (int y = 0; y < side; ++y)
    for (int x = 0; x < side; ++x)
      if (!blocked[y * side + x]) regionOf[index({x, y})] = unknown;
  findRegions();
  connectRegions();
}

void WalkGrid::findRegions() {
  regions.resize(1);
  std::vector<int> open;
  for (int start = 0; start < static_cast<int>(regionOf.size()); ++start) {
    if (regionOf[start] != unknown) continue;
    const int number = static_cast<int>(regions.size());
    const auto square = [this](int index) {
      const MapCell place = cell(index);
      return std::pair(place.x / squareSide, place.y / squareSide);
    };
    MapCell sum{0, 0};
    int cells = 0;
    regionOf[start] = number;
    open.push_back(start);
    while (!open.empty()) {
      const int from = open.back();
      open.pop_back();
      sum = {sum.x + cell(from).x, sum.y + cell(from).y};
      ++cells;
      // Straight steps are enough here, since each diagonal step can be replaced by two of them.
      for (const int next : {from - width, from - 1, from + 1, from + width})
        if (regionOf[next] == unknown && square(next) == square(start)) {
          regionOf[next] = number;
          open.push_back(next);
        }
    }
    regions.emplace_back().middle = {sum.x / cells, sum.y / cells};
  }
}

void WalkGrid::connectRegions() {
  for (int here = width; here < width * (side + 1); ++here) {
    const int region = regionOf[here];
    if (!region) continue;
    for (const int along : {-1, 0, 1})
      for (const int across : {-width, 0}) {
        const int other = regionOf[here + along + across];
        if (other == region || !passable(here, along, across)) continue;
        std::vector<int>& known = regions[region].neighbours;
        if (std::find(known.begin(), known.end(), other) != known.end()) continue;
        known.push_back(other);
        regions[other].neighbours.push_back(region);
      }
  }
  int area = 0;
  std::vector<int> open;
  for (std::size_t start = 1; start < regions.size(); ++start) {
    if (regions[start].area) continue;
    ++area;
    for (open = {static_cast<int>(start)}; !open.empty();) {
      Region& region = regions[open.back()];
      open.pop_back();
      if (std::exchange(region.area, area)) continue;
      open.insert(open.end(), region.neighbours.begin(), region.neighbours.end());
    }
  }
}

// The cell nearest to the wanted one that can be reached from `from`, or any free cell if `from` is blocked. Of several that are
// equally many steps away, the one with the shortest straight distance.
MapCell WalkGrid::nearest(MapCell wanted, MapCell from) const {
  const auto areaAt = [this](MapCell cell) { return free(cell) ? regions[regionOf[index(cell)]].area : 0; };
  const int area = areaAt(from);
  const auto fits = [&](MapCell cell) { return area ? areaAt(cell) == area : free(cell); };
  if (fits(wanted)) return wanted;
  const auto awayFrom = [](MapCell a, MapCell b) { return (a.x - b.x) * (a.x - b.x) + (a.y - b.y) * (a.y - b.y); };
  // Cells nearer than the nearest square with a suitable region needn't be looked at.
  int ring = side;
  for (const Region& region : regions) {
    if (!region.area || (area && region.area != area)) continue;
    const auto gap = [](int at, int inSquare) {
      const int begin = inSquare / squareSide * squareSide;
      return std::max(begin - at, at - (begin + squareSide - 1));
    };
    ring = std::min(ring, std::max({1, gap(wanted.x, region.middle.x), gap(wanted.y, region.middle.y)}));
  }
  for (; ring < side; ++ring) {
    MapCell best;
    const auto consider = [&](MapCell cell) {
      if (!fits(cell)) return;
      const auto rank = [&](MapCell c) { return std::pair(awayFrom(c, wanted), awayFrom(c, from)); };
      if (best == MapCell{} || rank(cell) < rank(best)) best = cell;
    };
    for (int along = -ring; along <= ring; ++along)
      for (const int across : {-ring, ring}) {
        consider({wanted.x + along, wanted.y + across});
        consider({wanted.x + across, wanted.y + along});
      }
    if (best != MapCell{}) return best;
  }
  return from;
}

std::vector<MapCell> WalkGrid::path(MapCell from, MapCell to) const {
  if (!contains(from)) return {};
  std::vector<MapCell> steps;
  // From a blocked cell, the way first leads to the nearest free one.
  const MapCell start = nearest(from, {});
  for (MapCell at = from; at != start; steps.push_back(at))
    at = {at.x + std::clamp(start.x - at.x, -1, 1), at.y + std::clamp(start.y - at.y, -1, 1)};
  to = nearest({std::clamp(to.x, 0, side - 1), std::clamp(to.y, 0, side - 1)}, start);
  if (!free(to)) return {};

  const int first = regionOf[index(start)], last = regionOf[index(to)];
  std::vector<int> rough = shortestWay(
      regions.size(), first, last,
      [&](int region, auto reach) {
        for (const int next : regions[region].neighbours) reach(next, distance(regions[region].middle, regions[next].middle));
      },
      [&](int region) { return distance(regions[region].middle, regions[last].middle); });
  rough.push_back(first);
  std::vector<char> allowed(regions.size());
  for (const int region : rough) {
    allowed[region] = true;
    for (const int beside : regions[region].neighbours) allowed[beside] = true;
  }

  for (const int step : shortestWay(
           regionOf.size(), index(start), index(to),
           [&](int here, auto reach) {
             for (const int across : {-width, width, 0})
               for (const int along : {-1, 1, 0}) {
                 const int next = here + along + across;
                 if (allowed[regionOf[next]] && passable(here, along, across)) reach(next, along && across ? diagonal : straight);
               }
           },
           [&](int here) { return distance(cell(here), to); }))
    steps.push_back(cell(step));
  return steps;
}
