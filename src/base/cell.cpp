#include "base/cell.h"

#include <algorithm>
#include <charconv>
#include <cmath>

#include "base/misread.h"

double Cell::number() const {
  double value = 0;
  const bool isNumber = std::from_chars(data(), data() + size(), value).ec != std::errc::invalid_argument;
  if (!isNumber && !empty()) reportWords(*this);
  return std::isfinite(value) ? value : 0;  // a name may begin with "inf"
}

std::int64_t Cell::integer() const {
  std::int64_t value = 0;
  const auto [stop, error] = std::from_chars(data(), data() + size(), value);
  if (error == std::errc() && stop == data() + size()) return value;
  // A fraction, a number with text after it, or a large number as spreadsheets write it: 1E+12.
  return static_cast<std::int64_t>(std::clamp(number(), -0x1p63, 0x1.fffffffffffffp62));
}
