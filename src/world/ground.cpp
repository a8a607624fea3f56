/*
 * Draws the ground of the present map cell by cell and turns its scenery into nodes. drawGround
 * finds the cells on the screen and goes over them twice: first for the tiles with their blended
 * light, then for banks, bridge borders and grass fringes, which reach over neighbouring tiles.
 * addScenery is separate: it groups things by depth into rows, which then draw themselves and skip
 * what is off the screen. Both read nowMap; before a map has been entered, drawGround draws
 * nothing.
 */
#include "world/ground.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <map>
#include <string>
#include <vector>

#include "engine/painter.h"
#include "engine/picture.h"
#include "engine/stage.h"
#include "world/map.h"

namespace {

// The part of the drawing node's area that is on the screen.
Rect shownBy(const Painter& painter) {
  // Only two opposite corners are converted, which is enough as long as the painter isn't rotated.
  const Transform toNode = painter.transform().inverse();
  const Rect area = visibleArea();
  const Vec2 low = toNode({area.x, area.y}), high = toNode({area.right(), area.top()});
  return {low.x, low.y, high.x - low.x, high.y - low.y};
}

const Picture* drawing(std::string_view name) { return findPicture("skin/ground/" + std::string(name) + ".png"); }

class SceneryRow : public Node {
 public:
  void add(const Scenery& thing) {
    const Picture* picture = drawing(thing.drawing);
    if (!picture) return;
    const Vec2 left = TransLogicPosToWorldPosVec2(thing.left);
    // The middle of the columns covered: with 3 columns, one cell to the right of the leftmost.
    // The picture stands on the lower edge of that row and may rise above it.
    const float middle = left.x + static_cast<float>(thing.columns - 1) * cellSize.width / 2;
    const Size size = picture->size;
    things.push_back({picture, {middle - size.width / 2, left.y - cellSize.height / 2, size.width, size.height}});
  }

  void draw(Painter& painter) const override {
    const Rect view = shownBy(painter);
    for (const auto& [picture, place] : things)
      if (place.x < view.right() && place.right() > view.x && place.y < view.top() && place.top() > view.y)
        painter.picture(*picture, place);
  }

 private:
  std::vector<std::pair<const Picture*, Rect>> things;
};

// Cells beyond the map's edge continue its outermost ground.
Ground groundAt(MapCell cell) {
  // Needs a map with a side of at least 1; with 0, the upper bound of the clamp would be -1, below
  // the lower one.
  const Map& map = nowMap();
  const int last = map.side - 1;
  return map.ground[std::clamp(cell.y, 0, last) * map.side + std::clamp(cell.x, 0, last)];
}
bool isGrass(Ground ground) { return ground == Ground::grass || ground == Ground::flowers; }

Rect placeOf(MapCell cell) {
  const Vec2 middle = TransLogicPosToWorldPosVec2(cell);
  return {middle.x - cellSize.width / 2, middle.y - cellSize.height / 2, cellSize.width, cellSize.height};
}

// Warm sun and cool shade blend into each other, so that large areas don't look like a repeated pattern. Returns the light at the
// upper left corner of a cell.
Colour lightAt(int x, int y) {
  // Must be a power of two, because the lookup wraps with a mask: -1 becomes 63. The waves below
  // make whole numbers of turns, so cell 64 joins cell 0 without a step.
  constexpr int side = 64;  // cells, after which the light repeats itself
  static const std::vector<Colour> lights = [] {
    std::vector<Colour> all;
    constexpr float turn = 6.2831853f / side;
    for (int i = 0; i < side * side; ++i) {
      const float across = turn * static_cast<float>(i % side), down = turn * static_cast<float>(i / side);
      const float sun = std::sin(5 * across + 2 * std::sin(4 * down)) * std::cos(6 * down);  // from -1 to 1
      const auto lit = [sun](float middle, float range) { return static_cast<std::uint8_t>(middle + range * sun); };
      all.push_back({lit(235, 20), lit(231, 18), lit(224, 8), 255});
    }
    return all;
  }();
  return lights[(y & (side - 1)) * side + (x & (side - 1))];
}

void drawTile(Painter& painter, MapCell cell) {
  // The order must be that of Ground's values, which serve as the index.
  static const std::array tiles{drawing("grass"), drawing("grass2"), drawing("path"),
                                drawing("stone"), drawing("sand"),   drawing("water")};
  const Ground ground = groundAt(cell);
  const Rect place = placeOf(cell);
  const float lap = 0.5f / painter.transform().a;  // cells overlap by half a pixel, so that no seams show
  const Picture* const tile = tiles[static_cast<int>(ground)];
  if (!tile) return;
  const auto [x, y] = cell;
  painter.tint({});
  // The lights run counterclockwise from the lower left corner. Neighbouring cells ask for the
  // same light at a shared corner, so the shading runs on without steps.
  painter.picture(*tile, {place.x - lap, place.y - lap, place.width + 2 * lap, place.height + 2 * lap},
                  {lightAt(x, y + 1), lightAt(x + 1, y + 1), lightAt(x + 1, y), lightAt(x, y)});
}

void drawEdges(Painter& painter, MapCell cell) {
  constexpr int up = 0, right = 2, down = 4, left = 6;
  const Ground ground = groundAt(cell);
  if (isGrass(ground)) return;
  // Beyond the map's edge groundAt repeats the outermost cells, so no border appears there.
  const auto neighbour = [&](int side) { return groundAt(beside(cell, side)); };
  const Rect place = placeOf(cell);
  painter.tint({});
  if (ground == Ground::water) {
    if (const Ground above = neighbour(up); above != Ground::water) {  // the bank
      painter.rectangle({place.x, place.top() - 18, place.width, 18}, {14, 30, 44, 110});
      painter.rectangle({place.x, place.top() - 13, place.width, 13},
                        above == Ground::stone ? Colour{98, 91, 90, 255} : Colour{94, 72, 48, 255});
    }
  } else {
    for (const int side : {left, right}) {
      if (neighbour(side) != Ground::water) continue;
      const float edge = side == left ? place.x : place.right() - 8;  // of a bridge
      painter.rectangle({edge, place.y, 8, place.height}, {60, 52, 52, 255});
      painter.rectangle({edge + 1.5f, place.y, 5, place.height}, {168, 158, 150, 255});
    }
  }
  // Grass overlaps the edges of all other kinds of ground. The pictures of the edge begin inside the grass, so that no gap shows.
  static const Picture* const fringe = drawing("fringe");
  static const Picture* const sideFringe = drawing("fringe_side");
  if (!fringe || !sideFringe) return;
  const float deep = fringe->size.height, wide = sideFringe->size.width;
  if (isGrass(neighbour(up))) painter.picture(*fringe, {place.x, place.top() + 1 - deep, place.width, deep});
  // A negative size mirrors the picture: with deep 20 and place.y 100, it runs from 119 down to
  // 99, one unit into the grass.
  if (isGrass(neighbour(down))) painter.picture(*fringe, {place.x, place.y - 1 + deep, place.width, -deep});
  if (isGrass(neighbour(left))) painter.picture(*sideFringe, {place.x - 1, place.y, wide, place.height});
  if (isGrass(neighbour(right))) painter.picture(*sideFringe, {place.right() + 1, place.y, -wide, place.height});
  static const Picture* const corner = drawing("fringe_corner");
  // A corner is filled only where grass lies on both adjoining sides; negative sizes mirror the
  // one picture into all four.
  for (const int across : {left, right})
    for (const int along : {up, down})
      if (corner && isGrass(neighbour(across)) && isGrass(neighbour(along))) {
        const auto [width, height] = corner->size;
        painter.picture(*corner, {across == left ? place.x : place.right(), along == up ? place.top() - height : place.y + height,
                                  across == left ? width : -width, along == up ? height : -height});
      }
}

}  // namespace

void drawGround(Painter& painter) {
  if (!nowMap().side) return;  // no map has been entered yet
  const Rect view = shownBy(painter);
  // Rows count downwards while world heights count upwards, so the first cell is at the upper
  // left.
  const MapCell first = cellAt({view.x, view.top()}), last = cellAt({view.right(), view.y});
  // All tiles come before all edges, or the next tile would cover part of a fringe.
  for (const auto draw : {drawTile, drawEdges})
    for (int y = first.y; y <= last.y; ++y)
      for (int x = first.x; x <= last.x; ++x) draw(painter, {x, y});
}

void addScenery(Node& crowd) {
  std::map<int, SceneryRow*> rows;  // by their depth
  for (const Scenery& thing : nowMap().scenery) {
    // Flat things lie at -1, behind even row 0, whose depth is 8.
    const int depth = thing.flat ? -1 : thing.left.y * static_cast<int>(cellSize.height) + 8;
    SceneryRow*& row = rows[depth];
    if (!row) row = &crowd.add(make<SceneryRow>(), depth);
    row->add(thing);
  }
}
