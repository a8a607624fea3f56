// What the hero gains by enhancing all that he wears alike.
#pragma once
#include "base/widgets.h"

class BodyBonus : public Widgets {
 public:
  BodyBonus() : Widgets("角色额外强化") { update(); }
  void update();
};
