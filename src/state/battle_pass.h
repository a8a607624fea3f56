// The battle pass, as the server tells it.
#pragma once
#include "base/per_login.h"

struct BattlePass {
  int curjifen = 0;  // points to spend
};
inline PerLogin<BattlePass> DragonWarfareInfo;
