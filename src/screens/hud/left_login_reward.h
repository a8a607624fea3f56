// The next reward for days on which the player was there, beside the quest box: he claims it with a tap, or sees how
// long it takes.
#pragma once
#include "base/widgets.h"

void foldLoginReward();  // the HUD has been folded, or unfolded

class LoginReward {
 public:
  explicit LoginReward(const Widgets& hud);
  void update();  // the rewards have changed, a minute has passed, or the HUD has been folded

 private:
  void tapped() const;
  void fly(int item);

  const Widgets& hud;
  int offered = -1, item = 0;  // place among the rewards; what it gives
  bool claimable = false, flies = false;
  double shownUntil;  // of the run time, for one that is still to come
  Timer landing;
};
