#include "screens/kit/countdown.h"

#include <cmath>

#include "engine/change.h"
#include "engine/sight.h"

Timer countDown(int seconds, std::function<void(int left)> tell, std::function<void()> act) {
  tell(seconds);
  // Counts the seconds of frames, so that the player has all of them even if he uses another program meanwhile.
  return every(everyFrame, [=, rest = double(seconds), told = seconds](float passed) mutable {
    rest -= passed;
    const double left = std::ceil(rest - 1e-3);
    if (left <= 0) {
      const ChangesByItself now;
      act();
      return false;
    }
    if (changeTo(told, static_cast<int>(left))) tell(told);
    return true;
  });
}
