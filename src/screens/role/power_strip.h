// Slides out beside a hero's title: what each of his features adds to his fight power.
#pragma once
#include "base/widgets.h"

class PowerStrip {
 public:
  enum Of { ofHero, ofObserved };
  explicit PowerStrip(const Widgets& panel, Of = ofHero);
  static bool hasAny(Of = ofHero);  // one of the features is open
  void update();                    // another player is observed
  void toggle();
  void fold();

 private:
  void slide();

  const Widgets& panel;
  const Of whose;
  bool out = false;
};
