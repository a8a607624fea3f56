// For tests of events, which only open at their hours.
#pragma once
#include "base/server_clock.h"
#include "engine/stage.h"
#include "engine/timer.h"
#include "state/timed_events.h"

// Sets the client's clock to a time after the beginning of the event's next round.
inline void useHourOf(int event, int seconds = 60) {
  const std::int64_t midnight = server.time() - static_cast<std::int64_t>(server.ofDay());
  useTestClock(static_cast<double>(midnight + nextOpening(event).value_or(Opening()).start + seconds));
  for (int tenths = 0; tenths < 12; ++tenths) passFrame(0.1f);
}
