// The battle pass, as the server tells it.
#pragma once
#include "base/per_login.h"

struct BattlePass {
  int curjifen = 0;  // points to spend
  bool isOpen = false;  // it still earns points
};
inline PerLogin<BattlePass> DragonWarfareInfo;
