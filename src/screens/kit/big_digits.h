// Counts down in the middle of the screen, a big digit for each second.
#pragma once
#include "engine/node.h"
#include "engine/timer.h"

struct BigDigits {
  const char* picture = "res/UIEditor/Ostrel/FB/fbzi";  // and behind it the number
  float from = 2, to = 0.5f, seconds = 0.2f;            // how it falls into its place
  float stays = 0.7f;
  int first = 99, last = 1;  // the highest and the lowest one that is shown
};
// A page keeps the timer as a member: it ends with it.
[[nodiscard]] Timer countBigDigits(Node& page, int seconds, BigDigits = {});
