// The game server's clock and calendar.
#pragma once
#include <cstdint>

int eastOfGreenwich();  // the operator's time zone, in seconds

// Seconds since 1970. Follows the device's clock until the server has told the time.
class ServerClock {
 public:
  std::int64_t time() const { return static_cast<std::int64_t>(clock()); }
  double clock() const;
  void set(double now);
  // Seconds since midnight in the operator's time zone, so that a day ends for all players at once.
  double ofDay() const;
  double untilMidnight() const;

  std::int64_t opened = 0;  // when the server opened; 0: not told yet
  std::int64_t merged = 0;  // when the server was last merged with another one; 0: never

 private:
  double ahead = 0;  // seconds by which the server's clock is ahead of the device's
};
inline ServerClock server;

inline std::int64_t g_getServerOpenTime() { return server.opened; }
int g_getOpenServerDays();   // days since the server opened, the first is 1; 0: not known
int g_getMergeServerDays();  // days since the last merge, the first is 1; 0: never merged
