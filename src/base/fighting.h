// Whether the hero fights by himself.
#pragma once
#include "base/event.h"
#include "base/per_login.h"
#include "engine/timer.h"

struct AutoFight {
  bool on = false;
  int quarry = 0;        // the only monsters that he fights, by their row; 0 all
  double heldUntil = 0;  // of the run time
};
inline PerLogin<AutoFight> autoFight;

inline Event<> autoFightChanged;

inline void setAutoFight(bool on, int quarry = 0) {
  if (std::exchange(*autoFight, {.on = on, .quarry = quarry}).on != on) autoFightChanged();
}
inline bool switchAutoFight() { return setAutoFight(!autoFight->on), autoFight->on; }
inline bool g_getPlayerFightStatu() { return autoFight->on; }
// Holds it, as while he walks a route; 0 lets it act again.
inline void SetAutoFightPauseTime(double seconds) { autoFight->heldUntil = runTime() + seconds; }
inline bool isAutoFightHeld() { return runTime() < autoFight->heldUntil; }
