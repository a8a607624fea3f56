// The next gift for the hero's level, below the map box. A tap claims it once the hero has reached the level. The gift after it
// then appears in the middle of the screen and flies to its place, at once after a tap anywhere.
#pragma once
#include "base/widgets.h"

inline constexpr int levelGift = 16175;

class LevelGift : public Widgets {
 public:
  LevelGift();
  void draw();  // hides the widget after the last gift
  void setHome(Vec2);

 private:
  void tapped();
  void flyHome(double after);

  Vec2 home;
  int shown = -1;  // the gift's place in the table; -1: none yet
  bool claimable = false, isAway = false;
  bool isClaimed = false;  // the player has claimed the gift here, and the next one isn't shown yet
  NodeRef catcher;         // takes that tap
};
