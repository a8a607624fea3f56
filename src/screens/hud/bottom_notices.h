// The icons above the globe: each stands for something that waits for the player, while it does.
#pragma once
#include "base/widgets.h"

class Notices {
 public:
  explicit Notices(const Widgets& hud);
  void arrange();  // shows what waits

 private:
  void shake();
  const Widgets& hud;
  Timer shaking, swinging;
};

void arrangeNotices();  // of the bar that is open, if any
void showNotices(bool shown);
