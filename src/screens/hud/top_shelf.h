// Two rows of icons, from the right to the left. If they don't fit, the player scrolls to the rest or taps the arrow.
#pragma once
#include "base/widgets.h"
#include "engine/scroll.h"

inline constexpr float iconPitch = 90;

class Shelf {
 public:
  // `frame`: the area that the rows fill in a window of the usual shape; `arrow`: the tag for the arrow
  Shelf(const Node& frame, Tag arrow);

  Node& icons() const { return corner; }
  static Vec2 place(int row, int column);  // the position of an icon; columns count from the right
  void fit(int columns);                   // shows as many of them as the window is wide enough for
  bool isInView(const Node& icon) const;
  void tell(bool);  // shows a red dot on the arrow while something waits at an icon out of view

  // Two shelves take turns. One of them waits above the upper edge of the screen: park() puts it there at once, leave() and
  // come() slide it.
  void park();
  void leave();
  void come();

 private:
  void point();  // turns the arrow to where a tap on it leads
  void setVisible(bool visible);
  void slide(std::vector<Action> steps);

  Scroll& scroll;
  Node& corner;  // the right end of the rows, where the icons' positions start; they don't move when the rows grow
  Image& more;   // the arrow; shown while the rows don't fit
  Image& dot;
  const Size usual;
  const Vec2 home, parked;  // of the right end
};
