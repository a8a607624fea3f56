// The demon-sword trial is switched off; what is left is whether the hero has claimed its reward.
#pragma once

bool g_GetIsGetSwordAward();
void g_SetIsGetSwordAward(bool claimed);
