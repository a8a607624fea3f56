/*
 * Moves a label's number to its target in at most 50 steps and calls `atEnd` on the last one, even
 * if the number doesn't change.
 */
#include "screens/kit/rolling_number.h"

#include <algorithm>
#include <cstdlib>

#include "screens/kit/steps.h"

Timer rollNumber(Ref<Label> label, std::int64_t from, std::int64_t to, std::function<void()> atEnd,
                 std::function<std::string(double)> words) {
  constexpr std::int64_t frames = 50;
  // Rounded up: a difference of 120 gives steps of 3, so 40 of them.
  const std::int64_t step = (std::abs(to - from) + frames - 1) / frames;
  label->write(words(static_cast<double>(from)));
  return inSteps(oneFrame, [=, shown = from]() mutable {
    shown = to > from ? std::min(shown + step, to) : std::max(shown - step, to);
    label->write(words(static_cast<double>(shown)));
    if (shown == to && atEnd) atEnd();
    return shown != to;
  });
}
