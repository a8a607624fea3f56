// The hero's experience along the lower edge, and the globe with his life and mana. They ease towards what he
// has, from where they were when last seen.
#pragma once
#include <array>

#include "base/widgets.h"

class Gauges {
 public:
  explicit Gauges(const Widgets& bar);
  void update();  // anything may have changed of him

 private:
  void writeExperience();
  void fillExperience();
  bool growExperience();
  void easeGlobe();
  void showHalf(Tag liquid, Tag surface, float share);

  const Widgets& bar;
  int level = 0;
  std::int64_t experience = -1;      // as the text says
  std::int64_t step = 1;             // of the experience, each time
  std::array<int, 4> globeGoal{-1};  // life and mana, each with the most that he can have
  Timer experienceGrows, globeEases;
};
