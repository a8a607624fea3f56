// Animations in steps, such as a running light or a counting number. On a slow device, several steps are taken in one frame.
#pragma once
#include "engine/timer.h"

inline constexpr double oneFrame = 1 / 60.;  // seconds, for animations that take a step in every frame

// Calls `step` every `pace` seconds until it returns false.
template <class Step>
[[nodiscard]] Timer inSteps(double pace, Step step) {
  return every(everyFrame, [pace, step = std::move(step), due = 0.](float seconds) mutable {
    constexpr double rounding = 1e-4;  // tolerance, since the seconds of frames are floats
    for (due += seconds; due + rounding >= pace; due -= pace)
      if (!step()) return false;
    return true;
  });
}
