// The game's data tables: `res/tables/<name>.csv`, read when first used and kept until the client ends.
//   const TableRow row = mydb_questinfo_tbl[quest];
//   write(1867, row["任务名称|szName"]);
// Missing rows and columns read as empty cells.
#pragma once
#include <cstdint>
#include <initializer_list>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "base/cell.h"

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
    if constexpr (std::convertible_to<Key, std::string_view>) return find(std::string_view(key));
    else return find(static_cast<std::int64_t>(key));
  }
  template <class Key>
  bool has(const Key& key) const {
    return static_cast<bool>((*this)[key]);
  }

  // Iterates over the rows in the order of their keys, not in the order of the file.
  class Iterator {
   public:
    Iterator(const TableData& table, std::size_t row) : table(&table), row(row) {}
    TableRow operator*() const { return {*table, row}; }
    Iterator& operator++() {
      ++row;
      return *this;
    }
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

// Finds rows by the values of some columns:
//   const TableIndex exp_table_index(mydb_exp_tbl, {"职业", "等级"});
//   const TableRow row = exp_table_index(hero.job, hero.level);
class TableIndex {
 public:
  TableIndex(const Table&, std::initializer_list<std::string_view> columns);
  ~TableIndex();

  // The first row with these values, or an empty one.
  template <class... Values>
  TableRow operator()(const Values&... values) const {
    const std::vector<TableRow>& rows = all(values...);
    return rows.empty() ? TableRow() : rows.front();
  }
  // Every row with these values, in the order of their keys.
  template <class... Values>
  const std::vector<TableRow>& all(const Values&... values) const {
    return find({textOf(values)...});
  }

 private:
  template <class Value>
  static std::string textOf(const Value& value) {
    if constexpr (std::convertible_to<Value, std::string_view>) return std::string(std::string_view(value));
    else return std::to_string(static_cast<std::int64_t>(value));
  }
  const std::vector<TableRow>& find(const std::vector<std::string>& values) const;

  const Table& table;
  std::vector<std::string> columns;
  mutable std::map<std::vector<std::string>, std::vector<TableRow>> rows;
  mutable int generation = 0;  // of the files that `rows` was built from; an update brings new ones
};

// The tables that more than one file uses, in alphabetical order.
inline const Table mydb_buynumcost_tbl{"buynumcost"};
inline const Table mydb_dragun_tbl{"dragun"};
inline const Table mydb_exp_tbl{"exp"};
inline const Table mydb_functionopen_tbl{"functionopen"};
inline const Table mydb_goldweapon_tbl{"goldweapon"};
inline const Table mydb_huanshirenwu_tbl{"huanshirenwu"};
inline const Table mydb_huodongzhu_tbl{"huodongzhu"};
inline const Table mydb_item_base_tbl{"item_base"};
inline const Table mydb_item_equip_tbl{"item_equip"};
inline const Table mydb_item_output_tbl{"item_output"};
inline const Table mydb_juesemianbanrukou_tbl{"juesemianbanrukou"};
inline const Table mydb_kuafu_huanshirenwu_tbl{"kuafu_huanshirenwu"};
inline const Table mydb_mapinfo_tbl{"mapinfo"};
inline const Table mydb_monster_tbl{"monster"};
inline const Table mydb_npcgen_tbl{"npcgen"};
inline const Table mydb_playername_tbl{"playername"};
inline const Table mydb_qianghuashuxing_tbl{"qianghuashuxing"};
inline const Table mydb_quanju_tbl{"quanju"};
inline const Table mydb_questinfo_tbl{"questinfo"};
inline const Table mydb_quickpurchase_tbl{"quickpurchase"};
inline const Table mydb_refine_tbl{"refine"};
inline const Table mydb_shenjituijian_tbl{"shenjituijian"};
inline const Table mydb_shopmall_tbl{"shopmall"};
inline const Table mydb_skill_tbl{"skill"};
inline const Table mydb_systemmessage_tbl{"systemmessage"};
inline const Table mydb_vipconfig_tbl{"vipconfig"};
inline const Table mydb_wuxingzhanwen_tbl{"wuxingzhanwen"};
inline const Table mydb_xiaotieshi_tbl{"xiaotieshi"};
inline const Table mydb_ziyuanhuoqu_tbl{"ziyuanhuoqu"};

inline const TableIndex ShopMall_tbl_index{mydb_shopmall_tbl, {"物品ID|nItemID"}};
inline const TableIndex exp_table_index{mydb_exp_tbl, {"等级|nLevel", "职业"}};
