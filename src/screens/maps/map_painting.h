// The present map as a small painting.
#pragma once
#include "base/path.h"
#include "engine/node.h"

class MapPainting : public Node {
 public:
  // As large as fits into `room`.
  explicit MapPainting(Size room = {});

  Vec2 TransformCood(float x, float y) const;  // where a cell lies in the painting
  MapCell TransformCoodToLogic(Vec2 point) const;

  void draw(Painter&) const override;

 private:
  float pixels = 1;  // to a cell
};
