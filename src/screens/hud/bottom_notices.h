// The icons above the globe. Each is shown while something of its kind waits for the player, such as letters or invitations.
#pragma once
#include "base/widgets.h"

class Notices {
 public:
  explicit Notices(const Widgets& hud);
  void arrange();  // shows the icons whose counts are above 0

 private:
  void shake();
  const Widgets& hud;
  Timer shaking, swinging;
};

void arrangeNotices();  // does nothing while the bar is closed
void showNotices(bool shown);
