// Tokens that call a boss to the hero.
#pragma once
#include <cstdint>

#include "base/event.h"
#include "base/request_end.h"

Sent callBoss(std::int64_t token, bool now);  // `now` calls the boss; otherwise the server draws which one it will be
inline Event<int> bossDrawn;                  // the row of the monster; 0: the token can't be used now
void SendMsg_4_35(int mapId, int x, int y);   // flies to a cell of the present map
