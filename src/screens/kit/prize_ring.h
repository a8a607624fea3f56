// A light that runs around a ring of prizes, and stops on the one that was won.
#pragma once
#include <functional>
#include <vector>

#include "base/widgets.h"

class PrizeRing {
 public:
  // The lights in the order of the ring; all are off at first.
  PrizeRing(const Widgets& page, std::vector<int> lights);
  // Passes the first prize twice and goes on to the target, counted from 1. There is no light for another one,
  // so that ends a run at once.
  void run(int target, std::function<void()> stopped = {});
  bool running() const { return steps.running(); }

 private:
  void shine(int place, bool on) const;
  const Widgets& page;
  const std::vector<int> lights;
  int at = 0, laps = 0;  // from 1
  Timer steps;
};
