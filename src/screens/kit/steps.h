// What moves by steps: a light that runs, a number that counts. On a slow device one picture shows several of them.
#pragma once
#include "engine/timer.h"

inline constexpr double oneFrame = 1 / 60.;  // as long as a step takes that is made for every picture

// Takes the next step after every `pace` seconds, until one returns false.
template <class Step>
[[nodiscard]] Timer inSteps(double pace, Step step) {
  return every(everyFrame, [pace, step = std::move(step), due = 0.](float seconds) mutable {
    constexpr double rounding = 1e-4;  // frames are counted in floats
    for (due += seconds; due + rounding >= pace; due -= pace)
      if (!step()) return false;
    return true;
  });
}
