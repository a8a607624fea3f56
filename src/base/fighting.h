// Whether the hero fights by himself.
#pragma once
#include "base/per_login.h"

inline PerLogin<bool> autoFight;
inline void setAutoFight(bool on) { *autoFight = on; }
inline bool g_getPlayerFightStatu() { return *autoFight; }
