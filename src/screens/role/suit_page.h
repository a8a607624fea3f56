// The page of the role panel that tells of the suit of which the hero wears most.
#pragma once
#include "base/widgets.h"

class SuitPage : public Widgets {
 public:
  SuitPage();
  int update();  // how many pieces of it he wears
};
