// Events let players in at their hours only.
#pragma once
#include "base/server_clock.h"
#include "engine/stage.h"
#include "engine/timer.h"
#include "state/timed_events.h"

// The clock stands so many seconds after the event's next round has begun, and the client knows.
inline void useHourOf(int event, int seconds = 60) {
  const std::int64_t midnight = server.time() - static_cast<std::int64_t>(server.ofDay());
  useTestClock(static_cast<double>(midnight + nextOpening(event).value_or(Opening()).start + seconds));
  for (int tenths = 0; tenths < 12; ++tenths) passFrame(0.1f);
}
