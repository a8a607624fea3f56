#include "base/server_clock.h"

#include <cmath>

#include "engine/timer.h"

double ServerClock::clock() const { return systemTime() + ahead; }
void ServerClock::set(double now) { ahead = now - systemTime(); }

int g_getOpenServerDays() {
  constexpr double day = 24 * 60 * 60;
  if (server.opened == 0) return 0;
  return static_cast<int>(std::ceil((server.clock() - static_cast<double>(server.opened)) / day));
}
