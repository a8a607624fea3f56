// The bar with the hero's experience along the lower edge, and the globe with his life and mana. Both move smoothly to a new
// value, even if the HUD was closed in between.
#pragma once
#include <array>

#include "base/widgets.h"

class Gauges {
 public:
  explicit Gauges(const Widgets& bar);
  void update();  // call this after every change of the hero
  void fit();     // makes the bar as wide as the window, which the player may resize

 private:
  void writeExperience();
  void fillExperience();
  bool growExperience();
  void easeGlobe();
  void showHalf(Tag liquid, Tag surface, float share);

  const Widgets& bar;
  int level = 0;
  std::int64_t experience = -1;      // the value in the text; -1: none yet
  std::int64_t step = 1;             // how much the bar gains in each step of its animation
  float filled = 0;                  // the share of the bar
  std::array<int, 4> globeGoal{-1};  // life, most life, mana, most mana
  Timer experienceGrows, globeEases;
};
