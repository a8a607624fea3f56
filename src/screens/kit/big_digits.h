// A countdown in large digits in the middle of the screen.
#pragma once
#include "engine/node.h"
#include "engine/timer.h"

struct BigDigits {
  const char* picture = "res/UIEditor/Ostrel/FB/fbzi";  // path of the digits' pictures, without the number at its end
  float from = 2, to = 0.5f, seconds = 0.2f;            // each digit shrinks from one scale to the other in this time
  float stays = 0.7f;
  int first = 99, last = 1;  // the highest and the lowest number that is shown
};
// Keep the timer as a member of the page, so that it ends with the page.
[[nodiscard]] Timer countBigDigits(Node& page, int seconds, BigDigits = {});
