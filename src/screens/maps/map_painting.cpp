#include "screens/maps/map_painting.h"

#include <algorithm>

#include "base/map.h"
#include "engine/painter.h"

namespace {

Colour colourOf(const Map& map, int cell) {
  if (map.blocked[cell] && map.ground[cell] != Ground::water) return {58, 50, 42, 255};
  switch (map.ground[cell]) {
    case Ground::grass: return {70, 98, 52, 255};
    case Ground::flowers: return {88, 112, 58, 255};
    case Ground::earth: return {122, 92, 58, 255};
    case Ground::stone: return {128, 122, 112, 255};
    case Ground::sand: return {164, 140, 92, 255};
    case Ground::water: return {40, 84, 118, 255};
  }
  return {};
}

}  // namespace

MapPainting::MapPainting(Size room) {
  const auto side = static_cast<float>(std::max(1, nowMap().side));
  pixels = std::min(room.width, room.height) / side;
  setSize({side * pixels, side * pixels});
}

Vec2 MapPainting::TransformCood(float x, float y) const {
  return {(x + 0.5f) * pixels, size().height - (y + 0.5f) * pixels};
}

MapCell MapPainting::TransformCoodToLogic(Vec2 point) const {
  return {static_cast<int>(point.x / pixels), static_cast<int>((size().height - point.y) / pixels)};
}

// Cells of the same kind beside each other are drawn at once; of a large map, only as many as can be seen.
void MapPainting::draw(Painter& painter) const {
  const Map& map = nowMap();
  const int step = std::max(1, map.side / 128);
  for (int y = 0; y < map.side; y += step)
    for (int x = 0; x < map.side;) {
      const Colour colour = colourOf(map, y * map.side + x);
      const int first = x;
      while (x < map.side && colourOf(map, y * map.side + x) == colour) x += step;
      painter.rectangle({static_cast<float>(first) * pixels, size().height - static_cast<float>(y + step) * pixels,
                         static_cast<float>(x - first) * pixels, static_cast<float>(step) * pixels + 0.5f},
                        colour);
    }
}
