// Chooses a number of things: by minus and plus, which count in tens while they are held down, and by a slider.
#pragma once
#include <algorithm>
#include <functional>

#include "base/widgets.h"

// The widgets in a layout, and the differences between dialogs. Knob and fill are children of the track.
struct CountForm {
  Tag minus = "minus", plus = "plus", track = "track", knob = "knob", fill = "track fill";
  int least = 1;
  bool nearest = false;      // rounds the knob's position to the nearest number; otherwise down
  bool cutFill = false;      // the fill's picture is cut at the knob; otherwise it is scaled
  bool snaps = false;        // a dragged knob stops at the place of the number; otherwise it stays under the finger
  bool onTrackOnly = false;  // ignores a finger beyond the track's ends; otherwise the knob moves to the end
};

class CountChooser {
 public:
  CountChooser(const Widgets& dialog, const CountForm&, std::function<void(int count)> changed);

  void offer(int most, int count = 1);  // sets the limit and the number, without calling the handler; 0 if nothing can be had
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
