// The hero's fight power in the HUD. A change is celebrated before it stands there.
#pragma once
#include <cstdint>

#include "base/widgets.h"

class FightPower {
 public:
  explicit FightPower(const Widgets& hud);
  // Also asked for by every screen that may have changed it, when it has closed: behind one that covers the
  // world a change waits.
  void update();
  void roll(std::int64_t from, std::int64_t to);  // the celebration has arrived here
  bool isCurrent() const;

 private:
  const Ref<Node> group;
  const Ref<Label> number;
  std::int64_t shown = 0;  // what the player has been shown, or is being shown; 0: nothing yet
  Timer celebration, rolling;
};
