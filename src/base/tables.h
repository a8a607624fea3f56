// The game's data tables: `res/tables/<name>.csv`, read when first asked for and kept for the run.
#pragma once
#include <compare>
#include <concepts>
#include <cstdint>
#include <limits>
#include <string>
#include <string_view>
#include <utility>

template <class T>
concept CellNumber =
    std::is_arithmetic_v<T> && !std::same_as<T, bool> && !std::same_as<T, char> && !std::same_as<T, char8_t>;

// A cell is the text that stands in it, and serves as a number wherever one is wanted:
//   int level = row["等级"];   if (hero.level < row["等级"]) ...   row["价格"] * count   "等级：" +
//   row["等级"]
// An empty cell, also that of a missing row or column, is "" and 0.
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

template <CellNumber T>
bool operator==(const Cell& cell, T other) {
  return cell.number() == static_cast<double>(other);
}
template <CellNumber T>
std::partial_ordering operator<=>(const Cell& cell, T other) {
  return cell.number() <=> static_cast<double>(other);
}

// Calculating with a cell gives a double.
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

// Joining it to a text gives a text.
template <class T>
concept Words = std::convertible_to<T, std::string_view> && !std::same_as<T, Cell>;
std::string operator+(const Words auto& a, const Cell& b) { return std::string(a).append(b); }
std::string operator+(const Cell& a, const Words auto& b) { return std::string(a).append(b); }

struct TableData;

class TableRow {
 public:
  TableRow() = default;
  TableRow(const TableData& table, std::size_t row) : table(&table), row(row) {}
  explicit operator bool() const { return table != nullptr; }

  Cell key() const { return (*this)[1]; }
  Cell operator[](std::string_view column) const;
  // The table's n-th column; the row key is the first. For columns that have no header of their own.
  Cell operator[](int column) const;

 private:
  const TableData* table = nullptr;
  std::size_t row = 0;
};

class Table {
 public:
  constexpr explicit Table(const char* name) : name(name) {}

  // The row with this key, a number or a text; an empty row when there is none.
  template <class Key>
  TableRow operator[](const Key& key) const {
    if constexpr (std::convertible_to<Key, std::string_view>)
      return find(std::string_view(key));
    else
      return find(static_cast<std::int64_t>(key));
  }
  template <class Key>
  bool has(const Key& key) const {
    return static_cast<bool>((*this)[key]);
  }

  // Rows in the order of the file.
  class Iterator {
   public:
    Iterator(const TableData& table, std::size_t row) : table(&table), row(row) {}
    TableRow operator*() const { return {*table, row}; }
    Iterator& operator++() { return ++row, *this; }
    bool operator==(const Iterator& other) const { return row == other.row; }

   private:
    const TableData* table;
    std::size_t row;
  };
  Iterator begin() const { return {data(), 0}; }
  Iterator end() const { return {data(), size()}; }
  std::size_t size() const;

 private:
  const TableData& data() const;
  TableRow find(std::string_view key) const;
  TableRow find(std::int64_t key) const;

  const char* name;
  mutable const TableData* loaded = nullptr;
};

// One line for each table, in the order of the alphabet.
inline const Table mydb_playername_tbl{"playername"};
inline const Table mydb_systemmessage_tbl{"systemmessage"};
inline const Table mydb_xiaotieshi_tbl{"xiaotieshi"};
