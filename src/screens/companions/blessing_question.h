// Some growth pages collect blessing that is lost at midnight. If there is some when the player closes the page, this asks him
// whether he wants to go on.
#pragma once
#include <functional>
#include <string>

#include "state/per_sign_in.h"

struct BlessingQuestion {
  PerSignIn<bool>& never;  // the player has ticked that he doesn't want to be asked again
  std::string text;
  bool tickLastsWhenHeLeaves;
};
void askBeforeLeaving(const BlessingQuestion&, std::function<void()> leave);
