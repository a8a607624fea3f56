// The icons above the globe: each stands for something that waits for the player, while it does.
#pragma once
#include "base/widgets.h"

class Notices {
 public:
  explicit Notices(Widgets& hud);
  void arrange();  // shows what waits, in the middle

 private:
  Widgets& hud;
  Timer shaking;
};

void arrangeNotices();  // of the panel that is open, if any
