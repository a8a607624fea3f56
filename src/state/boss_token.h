// A token that calls a boss to where the hero is.
#pragma once
#include <cstdint>

#include "base/event.h"
#include "base/request_end.h"

Sent callBoss(std::int64_t token, bool now);  // false: draws which one it will be
inline Event<int> bossDrawn;                  // monster; 0: it can't be called now
void SendMsg_4_35(int mapId, int x, int y);   // to a cell of his map
