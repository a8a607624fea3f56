#include "screens/kit/prize_ring.h"

PrizeRing::PrizeRing(const Widgets& page, std::vector<int> lights) : page(page), lights(std::move(lights)) {
  for (const int light : this->lights) page.hide({light});
}

void PrizeRing::shine(int place, bool on) const {
  if (place) page.showIf(on, lights[place - 1]);
}

void PrizeRing::run(int target, std::function<void()> stopped) {
  steps.stop();
  if (target < 1 || target > static_cast<int>(lights.size())) return;
  laps = 0;
  constexpr double pace = 0.02;
  steps = every(pace, [this, target, stopped = std::move(stopped)] {
    constexpr int wholeLaps = 2;
    if (laps == wholeLaps && at == target) {
      if (stopped) stopped();
      return false;
    }
    shine(at, false);
    if (++at > static_cast<int>(lights.size())) at = 1, ++laps;
    shine(at, true);
    return true;
  });
}
