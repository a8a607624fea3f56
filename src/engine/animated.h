// The base class of nodes that change from frame to frame: flames, frame animations, figures.
#pragma once
#include "engine/node.h"

class Animated : public Node {
 public:
  Animated();
  // Called once a frame while the node is in the scene, even if it is hidden. A node that is removed and added again continues
  // where it was.
  virtual void pass(float /*seconds*/) {}
};
