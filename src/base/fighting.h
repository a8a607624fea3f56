// Whether the hero fights by himself.
#pragma once
#include "base/event.h"
#include "base/per_login.h"

struct AutoFight {
  bool on = false;
  double heldUntil = 0;  // of the run time
};
inline PerLogin<AutoFight> autoFight;

inline Event<> autoFightChanged;

void setAutoFight(bool on);
inline bool switchAutoFight() { return setAutoFight(!autoFight->on), autoFight->on; }
inline bool g_getPlayerFightStatu() { return autoFight->on; }
void SetAutoFightPauseTime(double seconds);  // holds it, as while he walks a route; 0 lets it act again
bool isAutoFightHeld();
// The monster that it would attack now, also while it is held or off; 0 none.
int GetAutoSeletedTarget();
