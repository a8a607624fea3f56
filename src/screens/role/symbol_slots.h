// The other view of what the hero wears: the sets of the four symbols, the honour suit and the peak
// equipment.
#pragma once
#include "base/widgets.h"

class SymbolSlots {
 public:
  explicit SymbolSlots(const Widgets& panel);
  void open();  // on the first set that he wears something of
  void draw();

 private:
  void choose(int set);
  const Widgets& panel;
  int chosen = 0;
};
