// Says above the globe that the hero finds his way or fights by himself, with a shoe that flies him to his goal.
#pragma once
#include "base/widgets.h"

class RoadMarks {
 public:
  explicit RoadMarks(Widgets& hud);
  void update();

 private:
  Widgets& hud;
};
