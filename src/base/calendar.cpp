#include "base/calendar.h"

#include <chrono>
#include <limits>

#include "base/server_clock.h"
#include "base/text.h"

int today() {
  constexpr int day = 24 * 60 * 60;
  return static_cast<int>((server.time() + eastOfGreenwich()) / day);
}

std::tm dateAt(std::int64_t secondsSince1970) {
  constexpr std::int64_t day = 24 * 60 * 60;
  if (secondsSince1970 > std::numeric_limits<std::int64_t>::max() - day) return {};
  const std::time_t shifted = secondsSince1970 + eastOfGreenwich();
  const std::tm* const date = std::gmtime(&shifted);
  return date ? *date : std::tm{};
}

std::int64_t momentIn(const Cell& date) {
  const Pieces parts = Split(date, "-");
  const std::chrono::sys_days day = std::chrono::year(parts[0]) / int(parts[1]) / int(parts[2]);
  return std::chrono::sys_seconds(day).time_since_epoch().count() + (int(parts[3]) * 60 + int(parts[4])) * 60 -
         eastOfGreenwich();
}
