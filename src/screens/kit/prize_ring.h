// A light that runs around a ring of prizes and stops at the one that was won.
#pragma once
#include <functional>
#include <vector>

#include "base/request_end.h"
#include "base/widgets.h"
#include "screens/kit/suspense.h"

class PrizeRing {
 public:
  struct Way {
    double pace = 0.02;        // seconds per step
    bool wholeRounds = false;  // true: rounds count from the light's present place; false: from the first prize
    int rounds = 2;
  };
  // `lights` are in the order of the ring. All are off at first.
  PrizeRing(const Widgets& page, std::vector<Tag> lights, Way = {0.02, false, 2});
  // Runs around the ring and on to the target, which is counted from 1. An invalid target ends the run at once.
  void run(int target, std::function<void()> stopped = {});
  void clear();  // turns the light off; the next run begins at the first prize
  bool running() const { return steps.running(); }

  void await(const Sent&);  // busy() stays true until this request has ended, even if the light has stopped
  bool busy() const { return answer.running() || running(); }

 private:
  void shine(int place, bool on) const;
  const Widgets& page;
  const std::vector<Tag> lights;
  const Way way;
  int at = 0, left = 0;  // at: the prize, from 1; left: steps to go
  Timer steps, answer;
  const Suspense suspense{[this] { return busy(); }};
};
