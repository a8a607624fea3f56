#include "screens/kit/dates.h"

#include <ctime>

std::string dateText(std::int64_t secondsSince1970, const char* pattern) {
  const std::time_t moment = secondsSince1970;
  std::tm date{};
  if (!localtime_r(&moment, &date)) return {};  // a year that no calendar knows
  char text[64];
  return {text, std::strftime(text, sizeof text, pattern, &date)};
}
