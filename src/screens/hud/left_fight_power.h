// The hero's fight power in the HUD. A change is first celebrated in the middle of the screen, and the number follows.
#pragma once
#include <cstdint>

#include "base/widgets.h"

class FightPower {
 public:
  explicit FightPower(const Widgets& hud);
  // Shows a changed value, or waits while a screen covers the place of the celebration. Call this again until isCurrent().
  void update();
  void roll(std::int64_t from, std::int64_t to);  // lets the number run to a new value when the celebration has arrived here
  bool isCurrent() const;

 private:
  const Ref<Node> group;
  const Ref<Label> number;
  std::int64_t shown = 0;  // the value that the player has seen or is just seeing; 0: none yet
  Timer celebration, rolling;
};
