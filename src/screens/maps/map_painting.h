// The map that the hero is on, as a picture: the operator's, or else our own ground with what stands on it.
#pragma once
#include "base/path.h"
#include "engine/node.h"

class MapPainting : public Node {
 public:
  // As large as fits into `room`.
  explicit MapPainting(Size room = {});

  Vec2 TransformCood(float x, float y) const;  // where a cell lies in the painting
  Vec2 TransformCood(MapCell cell) const { return TransformCood(static_cast<float>(cell.x), static_cast<float>(cell.y)); }
  MapCell TransformCoodToLogic(Vec2 point) const;

 private:
  float side;  // cells along each edge
};
