// Shares that are told to a hundredth of a percent.
#pragma once
#include <cstdint>
#include <cstdio>
#include <string>

inline std::string exactPercent(std::int64_t tenThousandths) {
  char text[32];
  std::snprintf(text, sizeof text, "%.2f%%", static_cast<double>(tenThousandths) / 100);
  return text;
}
