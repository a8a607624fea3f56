// Changes the shipped tables in ways in which an operator's tables may differ from them.
#pragma once
#include <algorithm>
#include <filesystem>
#include <fstream>
#include <iomanip>
#include <map>
#include <regex>
#include <set>
#include <sstream>
#include <string>
#include <vector>

#include "base/tables.h"
#include "base/text.h"
#include "engine/files.h"
#include "own_files.h"

enum class Tables { shipped, rich, poor, wordy };

// The constructor writes a changed copy of the tables into a new folder and adds it to the search
// paths; the destructor deletes it. A test fixture has to name this class before Tour among its
// bases, as EveryScreen does: bases are constructed in that order and destroyed in reverse, so the
// files exist for as long as Tour does.
class OperatorsTables {
 public:
  explicit OperatorsTables(Tables kind) : kind(kind) {
    // `folder` stays empty here, which tells the destructor that there is nothing to delete.
    if (kind == Tables::shipped) return;
    folder = newFolder();
    std::filesystem::create_directory(folder + "/tables");
    addSearchPath(folder);
    addSearchPath(RESOURCES);
    for (const auto& file : std::filesystem::directory_iterator(RESOURCES "/tables")) change(file.path().stem().string());
  }
  ~OperatorsTables() {
    if (!folder.empty()) std::filesystem::remove_all(folder);
  }

 private:
  using Cells = std::vector<std::string>;

  // Sets `table` and `columns` first, because isWorld(), enrich() and impoverish() read them
  // instead of taking parameters.
  void change(const std::string& name) {
    table = name;
    if (kind == Tables::poor && isWorld()) return;  // tables about the world stay complete
    std::ifstream file(RESOURCES "/tables/" + name + ".csv");
    std::string line;
    std::getline(file, line);
    columns.clear();
    std::istringstream names(line);
    for (std::string column; std::getline(names, column, ',');) columns.push_back(column);

    std::vector<Cells> rows;
    for (const TableRow row : Table(name.c_str())) {
      Cells& cells = rows.emplace_back();
      // A TableRow counts its columns from 1, but Cells from 0, so the key ends up in cells[0].
      for (int column = 1; column <= std::ssize(columns); ++column) cells.push_back(row[column]);
    }
    if (kind == Tables::rich) enrich(rows);
    if (kind == Tables::poor) impoverish(rows);
    if (kind == Tables::wordy) lengthen(rows);

    std::ofstream out(std::filesystem::path(folder + "/tables/" + name + ".csv"), std::ios::binary);
    out << line << '\n';
    // Each cell is quoted and inner quotes are doubled, so that commas and quotes within a cell
    // survive: a"b,c is written as "a""b,c".
    for (const Cells& row : rows)
      for (std::size_t i = 0; i < row.size(); ++i) out << std::quoted(row[i], '"', '"') << (i + 1 < row.size() ? ',' : '\n');
  }

  // Adds rows, reverses their order, gives them other keys if nothing else refers to these, and makes prices and times very high.
  void enrich(std::vector<Cells>& rows) {
    static const std::set<std::string> freeKeys{
        "binghun",  "bosshuanjing", "bosshuanxing",     "caiyun",  "clanboss", "costtreasure",   "dituxianshi", "duanzao",
        "jubaopen", "juexing",      "leitingtaozhuang", "mapgate", "niangjiu", "peakjuexing",    "peiyang",     "refine",
        "ronghe",   "shengxing",    "shenqifu",         "tianfu",  "yigui",    "yiguitaozhuang", "zhuzao"};
    if (table == "huodongzhu") {
      // its own number and that of its group's main activity
      for (Cells& row : rows) {
        row[0] = moved(row[0]);
        row[5] = moved(row[5]);
      }
      // The loop appends to `rows`, which would invalidate its own iterators, so it runs over a
      // copy.
      const std::vector<Cells> once = rows;
      for (Cells row : once) {  // adds a second activity of each type, without entries
        // The numbers have already been moved: activity 12 is now 20012, and its double becomes
        // 30012.
        row[0] = std::to_string(std::stoi(row[0]) + 10'000);
        row[5] = "0";
        rows.push_back(row);
      }
    } else if (table == "huodongzi") {
      for (Cells& row : rows) {
        row[0] = std::to_string(std::stoll(row[0]) + 1'000'000);
        // Has to move by the same distance as the keys of huodongzhu, or the entries would lose
        // their activity.
        row[1] = moved(row[1]);
      }
    } else if (table == "quanju") {
      for (Cells& row : rows)
        if (row[0] == "310" || row[0] == "509") row[2] = moved(row[2]);  // the value is an activity
    } else if (freeKeys.contains(table)) {
      // Gives 5, 8, 11 and so on: unique keys with gaps, which code that counts rows from 1 can't
      // hit by luck.
      for (std::size_t i = 0; i < rows.size(); ++i) rows[i][0] = std::to_string(3 * i + 5);
    } else if (!rows.empty() && !isWorld() && std::regex_match(rows.back()[0], std::regex("\\d{1,9}"))) {
      // Repeats the last row under the next three numbers, so a table that ends at 40 also gets
      // 41, 42 and 43.
      for (int more = 0; more < 3; ++more) {
        rows.push_back(rows.back());
        rows.back()[0] = std::to_string(std::stoll(rows.back()[0]) + 1);
      }
    }
    // Column 0 is left out because it holds the key.
    for (std::size_t i = 1; i < columns.size(); ++i)
      for (const bool price = isPrice(columns[i]); auto& row : rows) row[i] = endless(price, row[i]);
    // Comes last, since the steps above number the rows in their shipped order and continue from
    // the last one.
    std::ranges::reverse(rows);
  }
  // Shared by all tables that refer to activities, so that their references still match. An empty
  // cell and 0 stay, or they would begin to name an activity.
  static std::string moved(const std::string& activity) {
    return activity == "0" || activity.empty() ? activity : std::to_string(std::stoi(activity) + 20'000);
  }
  static bool isPrice(const std::string& column) {
    constexpr const char* words[] = {"消耗", "花费", "价格", "Cost", "所需经验", "NeedExp"};
    return std::ranges::any_of(words, [&](const char* word) { return column.find(word) != column.npos; });
  }
  static std::string endless(bool price, const std::string& cell) {
    // Applies to every column, not just prices: 2024-01-05 becomes 99992024-01-05.
    if (cell.size() > 7 && cell[4] == '-' && cell[3] >= '0' && cell[3] <= '9') return "9999" + cell;  // a date
    if (!price || cell.empty() || cell == "0") return cell;
    static const Table items("item_base");  // read from the shipped table, while the client reads the changed one
    // A plain number in a price column may be the item to pay with rather than an amount. If
    // item_base knows it, it stays, so that the price still names an existing item.
    if (numberText(Cell(cell).integer()) == cell) return items.has(cell) ? cell : most;
    static const std::regex counts("(^|\\|)(\\d+[-:_])\\d+");
    return std::regex_replace(cell, counts, "$1$2" + std::string(most));
  }

  // Leaves none, one, two or three rows, and clears every third cell.
  void impoverish(std::vector<Cells>& rows) {
    // The count follows from the table's name, so it differs between tables but isn't drawn at
    // random.
    const std::size_t count = std::hash<std::string>()(table) % 4;
    if (rows.size() > count) rows.resize(count);
    for (std::size_t i = 0; i < rows.size(); ++i)
      for (std::size_t column = 1; column < rows[i].size(); ++column)
        if ((i + column) % 3 == 0) rows[i][column].clear();
  }

  // Makes names twice as long.
  static void lengthen(std::vector<Cells>& rows) {
    // Matches bytes of UTF-8: two to nine characters of three bytes each, in the range that holds
    // the common Chinese ones. The whole cell has to match, so cells with ASCII digits or
    // separators stay as they are.
    static const std::regex name("([\xe3-\xe9][\x80-\xbf][\x80-\xbf]){2,9}");
    for (Cells& row : rows)
      for (std::string& cell : row)
        if (&cell != &row[0] && std::regex_match(cell, name)) cell += cell;
  }

  // These tables stay untouched for `poor`. For `rich` they only get no additional rows; their
  // order and prices still change.
  bool isWorld() const {
    static const std::set<std::string> world{"exp",     "functionopen", "instanceinfo", "item_base", "item_equip",   "mapinfo",
                                             "monster", "npcgen",       "playername",   "quanju",    "systemmessage"};
    return world.contains(table);
  }

  // Lies 807 below the highest signed 64-bit integer, so it can still be read as one.
  static constexpr const char* most = "9223372036854775000";
  const Tables kind;
  std::string folder;
  std::string table;
  Cells columns;
};
