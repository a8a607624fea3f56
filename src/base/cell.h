// A short text from a data table or a file, which converts to a number wherever a number is needed.
#pragma once
#include <compare>
#include <concepts>
#include <cstdint>
#include <limits>
#include <string>
#include <string_view>
#include <utility>

template <class T>
concept CellNumber = std::is_arithmetic_v<T> && !std::same_as<T, bool> && !std::same_as<T, char> && !std::same_as<T, char8_t>;

//   int level = row["等级"];   if (level < row["等级"]) ...   row["价格"] * count   "等级：" + row["等级"]
// An empty cell is "" and 0. A cell doesn't own its text: the table or string that it was taken from has to outlive it.
class Cell : public std::string_view {
 public:
  Cell() = default;
  explicit Cell(std::string_view text) : std::string_view(text) {}

  std::string_view text() const { return *this; }
  double number() const;         // the number that the text begins with
  std::int64_t integer() const;  // the same, exact for 64-bit ids
  // Tables write both "" and "0" for nothing.
  explicit operator bool() const { return !empty() && text() != "0"; }

  operator std::string() const { return std::string(text()); }
  template <CellNumber T>
  operator T() const {
    if constexpr (std::floating_point<T>) {
      return static_cast<T>(number());
    } else {
      using Limits = std::numeric_limits<T>;
      const std::int64_t value = integer();
      if (std::cmp_less(value, Limits::min())) return Limits::min();
      if (std::cmp_greater(value, Limits::max())) return Limits::max();
      return static_cast<T>(value);
    }
  }
};

// Whole numbers are compared exactly: 64-bit ids differ where their doubles don't.
template <CellNumber T>
std::partial_ordering operator<=>(const Cell& cell, T other) {
  const std::partial_ordering order = cell.number() <=> static_cast<double>(other);
  if constexpr (std::integral<T>) {
    if (order == 0 && !std::cmp_equal(cell.integer(), other))
      return std::cmp_less(cell.integer(), other) ? std::partial_ordering::less : std::partial_ordering::greater;
  }
  return order;
}
template <CellNumber T>
bool operator==(const Cell& cell, T other) {
  return (cell <=> other) == 0;
}

// Values of an enum without a scope, which name the numbers of many columns.
template <class T>
concept NumberedName = std::is_enum_v<T> && std::convertible_to<T, int>;
std::partial_ordering operator<=>(const Cell& cell, NumberedName auto other) { return cell <=> +other; }
bool operator==(const Cell& cell, NumberedName auto other) { return cell == +other; }

// Arithmetic with a cell gives a double.
template <class T>
concept Factor = CellNumber<T> || std::same_as<T, Cell>;
double operator+(const Cell& a, Factor auto b) { return a.number() + static_cast<double>(b); }
double operator-(const Cell& a, Factor auto b) { return a.number() - static_cast<double>(b); }
double operator*(const Cell& a, Factor auto b) { return a.number() * static_cast<double>(b); }
double operator/(const Cell& a, Factor auto b) { return a.number() / static_cast<double>(b); }
double operator+(CellNumber auto a, const Cell& b) { return static_cast<double>(a) + b.number(); }
double operator-(CellNumber auto a, const Cell& b) { return static_cast<double>(a) - b.number(); }
double operator*(CellNumber auto a, const Cell& b) { return static_cast<double>(a) * b.number(); }
double operator/(CellNumber auto a, const Cell& b) { return static_cast<double>(a) / b.number(); }
std::int64_t operator%(const Cell& a, std::integral auto b) { return a.integer() % b; }
template <CellNumber T>
T& operator+=(T& sum, const Cell& cell) {
  return sum += static_cast<T>(cell);
}

// "+" with a text concatenates.
template <class T>
concept Words = std::convertible_to<T, std::string_view> && !std::same_as<T, Cell>;
std::string operator+(const Words auto& a, const Cell& b) { return std::string(a).append(b); }
std::string operator+(const Cell& a, const Words auto& b) { return std::string(a).append(b); }
