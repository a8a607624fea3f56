// Nodes that live by themselves: flames, frame animations, figures that breathe.
#pragma once
#include "engine/node.h"

class Animated : public Node {
 public:
  Animated();
  // Once a frame for as long as the node is in the scene, also while it is hidden. A node that is taken off
  // and put back goes on where it was.
  virtual void pass(float /*seconds*/) {}
};
