// The ball of the experience bead, below the map box. It fills with experience while the hero hunts.
#pragma once
#include "base/widgets.h"

class BeadBall {
 public:
  explicit BeadBall(const Widgets& bar);
  void update();

 private:
  void rise();

  const Widgets& bar;
  Timer rises;
};
