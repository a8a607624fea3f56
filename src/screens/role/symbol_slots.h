// The role panel's second view of equipment: the sets of the four symbols, the honour suit and the peak equipment.
#pragma once
#include "base/widgets.h"

class SymbolSlots {
 public:
  explicit SymbolSlots(const Widgets& panel);
  void open();  // shows the first set of which the hero wears something
  void draw();

 private:
  void choose(int set);
  const Widgets& panel;
  int chosen = 0;
};
