/*
 * Paints the present map from the operator's picture or, without one, from the ground and scenery
 * scaled to the given room. The conversions between cells and points rely on `side` and the node's
 * size, so they work for both.
 */
#include "screens/maps/map_painting.h"

#include <algorithm>

#include "base/tables.h"
#include "engine/files.h"
#include "engine/image.h"
#include "world/ground.h"
#include "world/map.h"

namespace {

struct Land : Node {
  void draw(Painter& painter) const override { drawGround(painter); }
};

// Returns the path of the operator's picture of the map; "": there is none.
std::string minimap() {
  const Cell name = mydb_mapinfo_tbl[Map_GetNowMapData().MapID]["对应当前地图ID|MinimapID"];
  const std::string path = "res/UIEditor/Ostrel/MAP/" + name + ".jpg";
  return name && fileExists(path) ? path : "";
}

}  // namespace

MapPainting::MapPainting(Size room) : side(static_cast<float>(std::max(1, nowMap().side))) {
  if (const std::string picture = minimap(); !picture.empty()) {
    Image& image = addNew<Image>();
    image.show(picture);
    image.fitPicture();
    setSize(image.size());
    image.setPosition(centre());
    return;
  }
  const Size whole{side * cellSize.width, side * cellSize.height};
  // The smaller ratio keeps the proportions and lets the whole map fit.
  const float share = std::min(room.width / whole.width, room.height / whole.height);
  setSize({whole.width * share, whole.height * share});
  Node& world = addNew<Node>();
  world.setScale(share);
  // Needs the size set above, as TransformCood reckons with it.
  world.setPosition(TransformCood(0, 0));
  world.add(make<Land>(), -2);
  addScenery(world);
}

// Gives the cell's middle; rows count from the top, points from the bottom. With side 100 and size
// 500 by 500, cell (10, 20) lies at (52.5, 397.5), which TransformCoodToLogic cuts back to (10,
// 20).
Vec2 MapPainting::TransformCood(float x, float y) const {
  return {(x + 0.5f) / side * size().width, (1 - (y + 0.5f) / side) * size().height};
}

MapCell MapPainting::TransformCoodToLogic(Vec2 point) const {
  return {static_cast<int>(point.x / size().width * side), static_cast<int>((1 - point.y / size().height) * side)};
}
