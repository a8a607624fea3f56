#include "base/world.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <optional>
#include <set>

#include "base/map.h"
#include "base/screen_stack.h"
#include "base/text.h"
#include "engine/action.h"
#include "engine/animated.h"
#include "engine/image.h"
#include "engine/label.h"
#include "engine/painter.h"

namespace {

constexpr int mapTag = 1, crowdTag = 2;

MapCell cellAt(Vec2 scene) {
  const Vec2 cell = TransSencePosToLogicPosVec2_float(scene);
  return {static_cast<int>(std::lround(cell.x)), static_cast<int>(std::lround(cell.y))};
}

// --- Ground and scenery. Only what is on the screen is drawn.

// The cells that the screen shows, as the painter draws now.
struct View {
  explicit View(const Painter& painter) {
    const Transform toScene = painter.transform().inverse();
    first = cellAt(toScene({0, designSize.height}));
    last = cellAt(toScene({designSize.width, 0}));
  }
  MapCell first, last;  // the upper left one and the lower right one
};

const Picture* picture(Ground ground) {
  static const std::array pictures{
      findPicture("skin/ground/grass.png"), findPicture("skin/ground/grass2.png"), findPicture("skin/ground/path.png"),
      findPicture("skin/ground/stone.png"), findPicture("skin/ground/sand.png"),   findPicture("skin/ground/water.png"),
  };
  return pictures[static_cast<int>(ground)];
}

struct Look3 {};

class GroundNode : public Node {
 public:
  void draw(Painter& painter) const override {
    const View view(painter);
    const Map& map = nowMap();
    for (int y = std::max(view.first.y, 0); y <= std::min(view.last.y, map.side - 1); ++y)
      for (int x = std::max(view.first.x, 0); x <= std::min(view.last.x, map.side - 1); ++x) {
        const Vec2 middle = TransLogicPosToWorldPosVec2({x, y});
        if (const Picture* tile = picture(map.ground[y * map.side + x]))
          painter.picture(*tile, {middle.x - cellSize.width / 2, middle.y - cellSize.height / 2, cellSize.width,
                                  cellSize.height});
      }
  }
};

}  // namespace
