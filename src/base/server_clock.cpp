/*
 * Adds one stored offset to the device's clock, and derives the time of day and the day counts
 * from the sum.
 */
#include "base/server_clock.h"

#include <cmath>

#include "base/settings.h"
#include "engine/timer.h"

static constexpr double day = 24 * 60 * 60;

int eastOfGreenwich() { return static_cast<int>(UtiltityTool.hoursEastOfGreenwich * 60 * 60); }

double ServerClock::clock() const { return systemTime() + ahead; }
void ServerClock::set(double now) { ahead = now - systemTime(); }
double ServerClock::ofDay() const { return std::fmod(clock() + eastOfGreenwich(), day); }
// Exactly at midnight this is a whole day, not 0.
double ServerClock::untilMidnight() const { return day - ofDay(); }

static int daysSince(std::int64_t moment) {
  if (moment == 0) return 0;
  // Days run from the moment itself, not from midnight: 1 hour later gives 1, 25 hours give 2.
  return static_cast<int>(std::ceil((server.clock() - static_cast<double>(moment)) / day));
}
int g_getOpenServerDays() { return daysSince(server.opened); }
int g_getMergeServerDays() { return daysSince(server.merged); }
