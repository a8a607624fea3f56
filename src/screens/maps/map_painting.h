// The present map in small, with all that stands on it.
#pragma once
#include "base/path.h"
#include "engine/node.h"

class MapPainting : public Node {
 public:
  // As large as fits into `room`.
  explicit MapPainting(Size room = {});

  Vec2 TransformCood(float x, float y) const;  // where a cell lies in the painting
  MapCell TransformCoodToLogic(Vec2 point) const;

 private:
  float share = 1;  // of its size in the world
};
