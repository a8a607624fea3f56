// Shows its children only inside its own rectangle, or through a shape. Elsewhere they take no touches.
#pragma once
#include "engine/node.h"

class ClipNode : public Node {
 public:
  void round();  // through a circle as large as the node is now
  // Through what the shape draws. The shape may change while it clips.
  void through(Held<Node> shape);

  bool clipsTouch(Vec2 screen) const override;
  void drawTree(Painter&) const override;
  Held<Node> clone() const override;

 protected:
  void copyTo(ClipNode& copy) const;
  // The child of a fresh copy that came from this child.
  Node* twin(const Node* child, const ClipNode& copy) const;

 private:
  Node* stencil = nullptr;
};
