// Blessing that is lost at midnight: who closes the page with some of it may want to go on first.
#pragma once
#include <functional>
#include <string>

#include "state/per_sign_in.h"

struct BlessingQuestion {
  PerSignIn<bool>& never;      // he has ticked not to be asked again
  std::string text;
  bool tickLastsWhenHeLeaves;
};
void askBeforeLeaving(const BlessingQuestion&, std::function<void()> leave);
