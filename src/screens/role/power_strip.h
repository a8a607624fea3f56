// A strip that slides out beside a hero's title. It shows what each feature adds to his fight power.
#pragma once
#include "base/widgets.h"
#include "state/features.h"

class PowerStrip {
 public:
  enum Of { ofHero, ofObserved };
  explicit PowerStrip(const Widgets& panel, Of = ofHero);
  static bool hasAny(Of = ofHero);  // whether any of the features is open
  void update();                    // call this when features have opened or another player is observed
  void toggle();
  void fold();

 private:
  void draw();
  void choose(FunctionId, NodeRef button = {});  // marks a feature and shows the tip about it; features::none: neither
  void slide();

  const Widgets& panel;
  const Of whose;
  bool out = false;
  FunctionId chosen = features::none;
  NodeRef tip;
  float offset = 0;  // of the list when the tip opened
};
