// A picture of the map that the hero is on: the operator's, or else one drawn from the map's ground and objects.
#pragma once
#include "engine/node.h"
#include "world/path.h"

class MapPainting : public Node {
 public:
  // An operator's picture has its own size. Ours is as large as fits into `room`.
  explicit MapPainting(Size room);

  Vec2 TransformCood(float x, float y) const;  // returns a cell's position in the painting
  Vec2 TransformCood(MapCell cell) const { return TransformCood(static_cast<float>(cell.x), static_cast<float>(cell.y)); }
  MapCell TransformCoodToLogic(Vec2 point) const;

 private:
  float side;  // the map's width and height in cells
};
