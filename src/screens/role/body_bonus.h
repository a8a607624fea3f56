// The bonus that the hero gets once all his equipment positions have reached a certain enhancement level.
#pragma once
#include "base/widgets.h"

class BodyBonus : public Widgets {
 public:
  BodyBonus() : Widgets("角色额外强化") { update(); }
  void update();
};
