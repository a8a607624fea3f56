// Rates as servers tell them, in ten-thousandths.
#pragma once
#include <cstdint>

// Rounded down, and exact for amounts of any size.
constexpr std::int64_t partOf(std::int64_t amount, int rate) {
  constexpr std::int64_t whole = 10'000;
  return amount / whole * rate + amount % whole * rate / whole;
}
