// Two rows of icons that run to the left. The player sees their beginning; he draws the rest into view, or taps the arrow.
#pragma once
#include "base/widgets.h"
#include "engine/scroll.h"

inline constexpr float iconPitch = 90;

class Shelf {
 public:
  Shelf(const Node& frame, Tag arrow);  // stands there

  Node& icons() const { return corner; }
  static Vec2 place(int row, int column);  // of the icon, from the right
  void fit(int columns);
  bool isInView(const Node& icon) const;
  void tell(bool);  // something waits beyond the edge: a dot on the arrow tells of it

  // Away, beyond the upper edge: at once, or as the other shelf takes its turn.
  void park();
  void leave();
  void come();

 private:
  void point();  // the arrow, to where a tap on it leads
  void setVisible(bool visible);
  void slide(std::vector<Action> steps);

  Scroll& scroll;
  Node& corner;  // stands still when the rows grow, and the icons with it
  Image& more;   // the arrow: further icons wait beyond the edge
  Image& dot;
  const Size view;
  const Vec2 home, parked;
};
