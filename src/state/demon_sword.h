// The demon-sword trial no longer takes place. Only the state of its reward is left.
#pragma once
#include "base/event.h"

bool g_GetIsGetSwordAward();
void g_SetIsGetSwordAward(bool claimed);
inline Event<> demonSwordWon;  // the hero has claimed the reward
