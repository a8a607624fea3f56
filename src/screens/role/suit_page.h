// The page of the role panel about the suit of which the hero wears most pieces.
#pragma once
#include "base/widgets.h"

class SuitPage : public Widgets {
 public:
  SuitPage();
  int update();  // returns the number of pieces that the hero wears
};
