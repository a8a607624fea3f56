// The bar with the hero's experience along the lower edge, and the globe with his life and mana. Both move smoothly to a new
// value, even if the HUD was closed in between.
#pragma once
#include <array>

#include "base/widgets.h"

class Gauges {
 public:
  explicit Gauges(const Widgets& bar);
  void update();  // call this after every change of the hero

 private:
  void writeExperience();
  void fillExperience();
  bool growExperience();
  void easeGlobe();
  void showHalf(Tag liquid, Tag surface, float share);

  const Widgets& bar;
  int level = 0;
  std::int64_t experience = -1;      // that the text shows
  std::int64_t step = 1;             // by which the bar's experience grows each time
  std::array<int, 4> globeGoal{-1};  // life, most life, mana, most mana
  Timer experienceGrows, globeEases;
};
