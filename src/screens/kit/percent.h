// Formats percentages with two decimal places.
#pragma once
#include <cstdint>
#include <cstdio>
#include <string>

#include "state/attributes.h"

// Dividing ten-thousandths by 100 gives percent: 350 becomes 3.50%.
inline std::string exactPercent(std::int64_t tenThousandths) {
  char text[32];
  std::snprintf(text, sizeof text, "%.2f%%", static_cast<double>(tenThousandths) / 100);
  return text;
}
// Only attributes that needShowPercent accepts are read as ten-thousandths; the others keep their
// usual format.
inline std::string exactValue(int attribute, std::int64_t value) {  // 1200, or 3.50%
  return needShowPercent(attribute) ? exactPercent(value) : FormatAttrVal(attribute, value);
}
