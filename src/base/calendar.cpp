/*
 * Turns server time into day numbers and dates by adding eastOfGreenwich() before it is cut into
 * days, and turns dates back by subtracting it. A poll in each frame compares today() with the day
 * it saw last and calls dayBegan() when they differ.
 */
#include "base/calendar.h"

#include <algorithm>
#include <chrono>
#include <limits>
#include <utility>

#include "base/new_day.h"
#include "base/server_clock.h"
#include "engine/stage.h"

[[maybe_unused]] static const bool joined = [] {
  pollEveryFrame([day = 0]() mutable {
    const int before = std::exchange(day, today());
    // The first poll finds 0 and only records the day, so starting the client doesn't count as a
    // new day.
    if (before && before != day) dayBegan();
  });
  return true;
}();

int today() {
  constexpr int day = 24 * 60 * 60;
  return static_cast<int>((server.time() + eastOfGreenwich()) / day);
}

std::tm dateAt(std::int64_t secondsSince1970) {
  constexpr std::int64_t day = 24 * 60 * 60;
  // Leaves room for a shift of up to a day, since signed overflow is undefined.
  if (secondsSince1970 > std::numeric_limits<std::int64_t>::max() - day) return {};
  const std::time_t shifted = secondsSince1970 + eastOfGreenwich();
  const std::tm* const date = std::gmtime(&shifted);
  return date ? *date : std::tm{};
}

std::array<int, 5> dateIn(std::string_view text) {
  std::array<int, 5> parts{};
  for (int& part : parts) {
    // At the end of the text min() turns "not found" into the size, so parts that are missing
    // become 0.
    text.remove_prefix(std::min(text.find_first_of("0123456789"), text.size()));
    const std::size_t end = std::min(text.find_first_not_of("0123456789"), text.size());
    part = Cell(text.substr(0, end));
    text.remove_prefix(end);
  }
  return parts;
}

std::int64_t momentIn(const Cell& date) {
  const auto [year, month, dayOfMonth, hour, minute] = dateIn(date);
  const std::chrono::sys_days day = std::chrono::year(year) / month / dayOfMonth;
  return std::chrono::sys_seconds(day).time_since_epoch().count() + (std::int64_t{hour} * 60 + minute) * 60 - eastOfGreenwich();
}
