// The next reward for signing in, beside the quest box. It shows how long it takes until a tap can claim it.
#pragma once
#include "base/widgets.h"

void foldLoginReward();  // call this when the HUD has been folded or unfolded

class LoginReward {
 public:
  explicit LoginReward(const Widgets& hud);
  void update();  // call this when the rewards have changed, every minute, and when the HUD has been folded or unfolded

 private:
  void tapped() const;
  void fly(int item);

  const Widgets& hud;
  int offered = -1, item = 0;  // the reward's place in the table, and the first item that it gives
  bool claimable = false, flies = false;
  double shownUntil;  // in run time; a reward that can't be claimed yet is hidden after this
  Timer landing;
};
