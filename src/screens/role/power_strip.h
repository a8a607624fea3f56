// Slides out beside the hero's title: what each of his features adds to his fight power.
#pragma once
#include "base/widgets.h"

class PowerStrip {
 public:
  explicit PowerStrip(const Widgets& panel);
  static bool hasAny();  // one of the features is open
  void slide(bool out);

 private:
  const Widgets& panel;
};
