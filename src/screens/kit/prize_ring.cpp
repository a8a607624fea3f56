/*
 * Moves a light step by step over a page's widgets until the steps worked out in run() are used
 * up. The light stays on the prize, and the next run starts from there unless clear() comes first.
 */
#include "screens/kit/prize_ring.h"

#include "screens/kit/lone_activity.h"
#include "screens/kit/steps.h"

PrizeRing::PrizeRing(const Widgets& page, std::vector<Tag> lights, Way way) : page(page), lights(std::move(lights)), way(way) {
  for (const Tag light : this->lights) page.hide({light});
}

void PrizeRing::shine(int place, bool on) const {
  if (place) page.showIf(on, lights[place - 1]);
}

void PrizeRing::await(const Sent& sent) { answer = awaitAnswer(sent); }

void PrizeRing::clear() {
  answer.stop();
  steps.stop();
  shine(std::exchange(at, 0), false);
}

void PrizeRing::run(int target, std::function<void()> stopped) {
  steps.stop();
  const int size = static_cast<int>(lights.size());
  // The light stays where it is, and `stopped` isn't called.
  if (target < 1 || target > size) return;
  // With 10 lights and 2 rounds, a run from 0 to 3 takes 23 steps. From 7 to 3 it takes 16, or 26
  // with wholeRounds, which adds a round if the target isn't ahead.
  left = way.rounds * size + target - at;
  if (way.wholeRounds && at && target <= at) left += size;
  steps = inSteps(way.pace, [this, size, stopped = std::move(stopped)] {
    if (!left) {
      if (stopped) stopped();
      return false;
    }
    --left;
    shine(at, false);
    at = at % size + 1;
    shine(at, true);
    return true;
  });
}
