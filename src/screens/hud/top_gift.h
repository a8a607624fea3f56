// The next gift for the hero's level, below the map box. He claims it there as soon as he has reached the level; the one
// after it then shows itself in the middle of the screen, and flies to the place of the first.
#pragma once
#include "base/widgets.h"

inline constexpr int levelGift = 16175;

class LevelGift : public Widgets {
 public:
  LevelGift();
  void draw();  // hides itself once there is nothing more to have
  void setHome(Vec2);

 private:
  void tapped();
  void flyHome(double after);

  Vec2 home;
  int shown = -1;  // its place among the gifts
  bool claimable = false, isAway = false;
  bool isClaimed = false;  // here; the server hasn't answered yet
};
