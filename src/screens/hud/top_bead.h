// The ball below the map box: it fills with the experience that the hero's hunts gather.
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
