// A light that runs around a ring of prizes, and stops on the one that was won.
#pragma once
#include <functional>
#include <vector>

#include "base/request_end.h"
#include "base/widgets.h"
#include "screens/kit/suspense.h"

class PrizeRing {
 public:
  struct Way {
    double pace = 0.02;        // seconds for a step
    bool wholeRounds = false;  // counted from where it stands; else from the first prize
    int rounds = 2;
  };
  // The lights in the order of the ring; all are off at first.
  PrizeRing(const Widgets& page, std::vector<Tag> lights, Way = {0.02, false, 2});
  // Goes around and on to the target, counted from 1. A target outside the ring ends the run at
  // once.
  void run(int target, std::function<void()> stopped = {});
  void clear();  // puts the light out: the next run begins at the first prize
  bool running() const { return steps.running(); }

  void await(const Sent&);  // the server, until it is done with the draw: one after the other, whatever the light does
  bool busy() const { return answer.running() || running(); }

 private:
  void shine(int place, bool on) const;
  const Widgets& page;
  const std::vector<Tag> lights;
  const Way way;
  int at = 0, left = 0;  // from 1; steps
  Timer steps, answer;
  const Suspense suspense{[this] { return busy(); }};
};
