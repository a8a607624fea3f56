// Sums of money, which is 64 bits wide. There is no more than the largest number.
#pragma once
#include <algorithm>
#include <cstdint>
#include <limits>

inline std::int64_t sumOf(std::int64_t one, std::int64_t other) {
  std::int64_t sum = 0;
  return __builtin_add_overflow(one, other, &sum) ? std::numeric_limits<std::int64_t>::max() : sum;
}
// How many there are of something, as a server tells it. However absurd that is, a dozen of them can be added up.
constexpr int countOf(std::int64_t told) { return static_cast<int>(std::clamp<std::int64_t>(told, 0, 100'000'000)); }
// The same of what 64 bits tell: money, experience, and moments in seconds since 1970.
constexpr std::int64_t amountTold(std::int64_t told) { return std::clamp<std::int64_t>(told, 0, 100'000'000'000'000'000); }
// What so many cost together.
inline std::int64_t inAll(std::int64_t price, std::int64_t count) {
  std::int64_t sum = 0;
  return __builtin_mul_overflow(price, count, &sum) ? std::numeric_limits<std::int64_t>::max() : sum;
}
// A share as servers tell it, in ten-thousandths: rounded down, and exact for amounts of any size.
constexpr std::int64_t partOf(std::int64_t amount, int rate) {
  constexpr std::int64_t whole = 10'000;
  return amount / whole * rate + amount % whole * rate / whole;
}
