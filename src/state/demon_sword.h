// The demon-sword trial is switched off; what is left is whether the hero has claimed its reward.
#pragma once
#include "base/event.h"

bool g_GetIsGetSwordAward();
void g_SetIsGetSwordAward(bool claimed);
inline Event<> demonSwordWon;  // he has just claimed it
