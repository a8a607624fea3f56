// Safe arithmetic with amounts that a server tells. Results that are too large become the largest number.
#pragma once
#include <algorithm>
#include <cstdint>
#include <limits>

inline std::int64_t sumOf(std::int64_t one, std::int64_t other) {
  std::int64_t sum = 0;
  return __builtin_add_overflow(one, other, &sum) ? std::numeric_limits<std::int64_t>::max() : sum;
}
// Limits a count told by a server, so that a dozen of them can be added without an overflow.
constexpr int countOf(std::int64_t told) { return static_cast<int>(std::clamp<std::int64_t>(told, 0, 100'000'000)); }
// The same for 64-bit values, such as money and experience.
constexpr std::int64_t amountTold(std::int64_t told) { return std::clamp<std::int64_t>(told, 0, 100'000'000'000'000'000); }
// The same for moments in seconds since 1970, so that the days between two of them can be counted.
inline constexpr std::int64_t year2200 = 7'258'118'400;
constexpr std::int64_t momentTold(std::int64_t told) { return std::clamp<std::int64_t>(told, 0, year2200); }
// The price of several things together.
inline std::int64_t inAll(std::int64_t price, std::int64_t count) {
  std::int64_t sum = 0;
  return __builtin_mul_overflow(price, count, &sum) ? std::numeric_limits<std::int64_t>::max() : sum;
}
// A share of an amount. Servers tell rates in ten-thousandths. Rounded down, and exact for amounts of any size.
constexpr std::int64_t partOf(std::int64_t amount, int rate) {
  constexpr std::int64_t whole = 10'000;
  return amount / whole * rate + amount % whole * rate / whole;
}
