// The game server's clock and calendar.
#pragma once
#include <cstdint>

int eastOfGreenwich();  // the operator's time zone, in seconds

// In seconds since 1970; the device's clock until the server has told its own.
class ServerClock {
 public:
  std::int64_t time() const { return static_cast<std::int64_t>(clock()); }
  double clock() const;
  void set(double now);
  // Seconds since midnight where the operator is: his days end for all players at once, whatever their devices say.
  double ofDay() const;
  double untilMidnight() const;

  std::int64_t opened = 0;  // when the server has first let players in; 0: not told
  std::int64_t merged = 0;  // when it has last been joined with another one; 0: never

 private:
  double ahead = 0;  // of the device's clock
};
inline ServerClock server;

inline std::int64_t g_getServerOpenTime() { return server.opened; }
int g_getOpenServerDays();  // the first day is 1; 0: not known
int g_getMergeServerDays();  // since it was joined with another one; 0: it never was
