#include "screens/kit/countdown.h"

#include <cmath>

Timer countDown(int seconds, std::function<void(int left)> tell, std::function<void()> act) {
  tell(seconds);
  return every(everyFrame, [=, end = runTime() + seconds, told = seconds]() mutable {
    const int left = static_cast<int>(std::ceil(end - runTime() - 1e-3));
    if (left <= 0) return act(), false;
    if (std::exchange(told, left) != left) tell(left);
    return true;
  });
}
