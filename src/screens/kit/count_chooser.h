// How many of something the player wants: minus and plus, which go on by tens while they are held, and a knob
// that he drags along a track.
#pragma once
#include <algorithm>
#include <functional>

#include "base/widgets.h"

// Where things are in a layout, and what differs from dialog to dialog. Knob and fill stand on the track.
struct CountForm {
  Tag minus = "minus", plus = "plus", track = "track", knob = "knob", fill = "track fill";
  int least = 1;
  bool nearest = false;  // the knob counts as the nearest number; else as the last one that it has reached
  bool cutFill = false;  // the fill is cut at the knob; else it is scaled
  bool onTrackOnly = false;  // a finger beyond the track leaves the knob alone; else it takes it to the end
};

class CountChooser {
 public:
  CountChooser(const Widgets& dialog, const CountForm&, std::function<void(int count)> changed);

  void offer(int most, int count = 1);  // tells nobody; the count is 0 where nothing is to be had
  int count() const { return chosen; }

 private:
  int least() const { return std::min(form.least, most); }
  void choose(int count);
  void placeKnob(float share);
  void drag(const Touch&);
  void press(int direction, Phase);
  bool step(int change);

  const Widgets& dialog;
  const CountForm& form;
  std::function<void(int)> changed;
  int most = 0, chosen = 0;
  Timer held;
};
