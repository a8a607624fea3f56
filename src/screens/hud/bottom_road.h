// Shows above the globe that the hero walks or fights automatically. While he walks, a shoe offers to fly him to his goal.
#pragma once
#include "base/widgets.h"

class RoadMarks {
 public:
  explicit RoadMarks(Widgets& hud);
  void update();

 private:
  Widgets& hud;
};
