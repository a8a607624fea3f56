/*
 * Formats a time with strftime; a date whose day is 0 gives an empty text.
 */
#include "screens/kit/dates.h"

#include "base/calendar.h"

std::string dateText(std::int64_t secondsSince1970, const char* pattern) {
  const std::tm date = dateAt(secondsSince1970);
  if (date.tm_mday == 0) return {};
  char text[64];
  return {text, std::strftime(text, sizeof text, pattern, &date)};
}
