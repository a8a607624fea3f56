// The game's data tables: `res/tables/<name>.csv`, read when first asked for and kept for the run.
#pragma once
#include <cstdint>
#include <string_view>

#include "base/cell.h"

// A missing table, row or column has empty cells.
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
