// Whether the hero fights by himself.
#pragma once
#include "base/per_login.h"

inline PerLogin<bool> autoFight;
inline void setAutoFight(bool on) { *autoFight = on; }
bool getHeroBeControl();  // held by somebody's skill, so that he can't act
inline bool g_getPlayerFightStatu() { return *autoFight; }
