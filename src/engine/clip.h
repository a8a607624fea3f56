// Shows its children only inside its own rectangle, or through a shape; outside of it they take no touches.
#pragma once
#include "engine/node.h"

class Clip : public Node {
 public:
  void round();                    // through the largest circle that fits
  void through(Held<Node> shape);  // where this has alpha; a picture may change while it clips

  bool clipsTouch(Vec2 screen) const override { return !covers(screen); }
  void drawTree(Painter&) const override;
  Held<Node> clone() const override;

 private:
  Ref<Node> stencil;
};
