// Shows its children only inside its own rectangle or a shape. Outside of it they take no touches either.
#pragma once
#include "engine/node.h"

class ClipNode : public Node {
 public:
  void round();  // clips to a circle as large as the node is now
  // Clips to what `shape` draws. The shape may change meanwhile.
  void through(Held<Node> shape);

  bool clipsTouch(Vec2 screen) const override;
  void drawTree(Painter&) const override;
  Held<Node> clone() const override;

 protected:
  void copyTo(ClipNode& copy) const;
  // The child of `copy` that was cloned from `child`.
  Node* twin(const Node* child, const ClipNode& copy) const;

 private:
  Node* stencil = nullptr;
};
