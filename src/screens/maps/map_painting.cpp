#include "screens/maps/map_painting.h"

#include <algorithm>

#include "base/ground.h"
#include "base/map.h"
#include "base/tables.h"
#include "engine/image.h"
#include "engine/picture.h"

namespace {

struct Land : Node {
  void draw(Painter& painter) const override { drawGround(painter); }
};

}  // namespace

MapPainting::MapPainting(Size room) {
  const auto side = static_cast<float>(std::max(1, nowMap().side));
  const Size whole{side * cellSize.width, side * cellSize.height};
  share = std::min(room.width / whole.width, room.height / whole.height);
  setSize({whole.width * share, whole.height * share});
  const Cell drawn = mydb_mapinfo_tbl[Map_GetNowMapData().MapID]["对应当前地图ID|MinimapID"];
  if (const std::string path = "res/UIEditor/Ostrel/MAP/" + drawn + ".jpg"; findPicture(path)) {
    Image& picture = addNew<Image>();
    picture.show(path);
    picture.setSize(size());
    picture.setPosition(centre());
    return;
  }
  Node& world = addNew<Node>();
  world.setScale(share);
  world.setPosition(TransformCood(0, 0));
  world.add(make<Land>(), -2);
  addScenery(world);
}

Vec2 MapPainting::TransformCood(float x, float y) const {
  return {(x + 0.5f) * cellSize.width * share, size().height - (y + 0.5f) * cellSize.height * share};
}

MapCell MapPainting::TransformCoodToLogic(Vec2 point) const {
  return {static_cast<int>(point.x / (cellSize.width * share)),
          static_cast<int>((size().height - point.y) / (cellSize.height * share))};
}
