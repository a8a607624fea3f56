// A page on which one feature grows: what is particular to it on the left, the growth panel beside it, and at
// the right edge the way to the other features. Its places are chosen by the page; most features have but
// one.
#pragma once
#include "base/page.h"
#include "screens/kit/growth.h"
#include "state/growing.h"

struct GrowthForm {
  const char* layout;
  int close, panel;  // close 0: another page hosts it
  int art = 0;     // what has grown: the stars fly around it
  int column = 0;  // the side buttons
  GrowthPanel::Words words;
};

class GrowthPage : public Page {
 protected:
  GrowthPage(const Growing&, const GrowthForm&, std::function<void()> raise);

  void update() override;  // called by the constructor of the page itself
  virtual void drawArt() {}
  // What the panel tells of the chosen place; at first its levels, attributes and costs.
  virtual GrowthStep step() const;
  virtual void risen() {}  // a step has been taken

  void choose(int chosen) {
    place = chosen;
    update();
  }

  const Growing& feature;
  int place = 0;
  GrowthPanel panel;

 private:
  const int celebrated;
};

// Beads in a ring, one for each level of a stage: those reached shine, the next one beckons.
void showBeads(NodeRef around, int count, int reached);
