#include "screens/kit/countdown.h"

#include <cmath>

Timer countDown(int seconds, std::function<void(int left)> tell, std::function<void()> act,
                std::function<bool()> isAsked) {
  tell(seconds);
  // He has them all, also if he looks at something else on his phone meanwhile.
  return every(everyFrame, [=, rest = double(seconds), told = seconds](float passed) mutable {
    if (isAsked()) return true;
    rest -= passed;
    const int left = static_cast<int>(std::ceil(rest - 1e-3));
    if (left <= 0) return act(), false;
    if (std::exchange(told, left) != left) tell(left);
    return true;
  });
}
