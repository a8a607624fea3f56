#include "base/tables.h"

#include <algorithm>
#include <charconv>
#include <cstring>
#include <deque>
#include <set>
#include <unordered_map>
#include <vector>

#include "engine/files.h"
#include "engine/log.h"

// One buffer holds the file. A zero byte ends every cell in it, so that a cell's place is all there is to
// keep.
struct TableData {
  explicit TableData(const char* name);
  TableData(const TableData&) = delete;

  Cell cell(std::size_t row, std::size_t column) const {
    return Cell(buffer.data() + places[(row + 1) * columns + column]);
  }
  void readRows();
  char* readCell(char* cell);
  void fault(std::size_t inLine, std::string what);

  const std::string name;
  std::string buffer;
  std::vector<std::uint32_t> places;  // of the headers, then of the cells row by row
  std::size_t columns = 0;
  std::size_t rows = 0;
  std::unordered_map<std::string_view, std::uint32_t> columnOf, rowOf;
  mutable std::set<std::string, std::less<>> columnsMissed;

  std::size_t line = 1;
  std::string firstFault;
  int faults = 0;
};

TableData::TableData(const char* tableName) : name(tableName) {
  std::optional<std::string> content = readFile("tables/" + name + ".csv");
  if (!content) {
    reportProblem("table ", name, " is missing");
    return;
  }
  buffer = std::move(*content);
  readRows();
  if (faults == 1) reportProblem("tables/", name, ".csv, ", firstFault);
  if (faults > 1) reportProblem("tables/", name, ".csv, ", firstFault, "; faults in all: ", faults);
}

void TableData::readRows() {
  char* const end = buffer.data() + buffer.size();
  char* next = buffer.data() + (buffer.starts_with("\xEF\xBB\xBF") ? 3 : 0);
  const auto textAt = [&](std::size_t index) { return std::string_view(buffer.data() + places[index]); };

  while (next < end) {
    const std::size_t first = places.size();
    const std::size_t rowLine = line;
    for (bool more = true; more;) {
      places.push_back(static_cast<std::uint32_t>(next - buffer.data()));
      char* const mark = readCell(next);
      more = *mark == ',';
      if (*mark == '\n') ++line;
      *mark = '\0';
      next = mark + 1;
    }
    const std::size_t count = places.size() - first;
    if (first == 0) {
      columns = count;
      for (std::size_t i = 0; i < columns; ++i) {
        if (!columnOf.emplace(textAt(i), i).second && !textAt(i).empty())
          fault(rowLine, "two columns are called " + std::string(textAt(i)));
      }
      continue;
    }

    const bool blank =
        std::all_of(places.begin() + first, places.end(), [&](auto at) { return !buffer[at]; });
    bool good = !blank;
    if (good && count > columns) fault(rowLine, "more cells than columns");
    if (good && textAt(first).empty()) fault(rowLine, "a row without a key"), good = false;
    if (good && !rowOf.emplace(textAt(first), rows).second)
      fault(rowLine, "the key " + std::string(textAt(first)) + " comes twice"), good = false;
    // Where cells are missing at the end of a row, they are empty: the file's last byte is followed by a
    // zero.
    places.resize(good ? first + columns : first, static_cast<std::uint32_t>(buffer.size()));
    rows += good;
  }
}

// Leaves the cell's text at its place and returns the comma, line break or end of file behind it.
char* TableData::readCell(char* cell) {
  char* const end = buffer.data() + buffer.size();
  char* from = cell;
  if (*cell == '"') {
    char* quote = cell + 1;
    while ((quote = static_cast<char*>(std::memchr(quote, '"', end - quote))) && quote[1] == '"') quote += 2;
    if (quote) {
      const std::size_t firstLine = line;
      char* text = cell;
      for (char* read = cell + 1; read != quote; ++read) {
        if (*read == '"') ++read;  // two stand for one
        if (*read == '\r' && read[1] == '\n') continue;
        if (*read == '\n') ++line;
        *text++ = *read;
      }
      *text = '\0';
      from = quote + 1;
      if (*from && !std::strchr(",\r\n", *from)) fault(firstLine, "text behind a closing quote");
    } else {
      fault(line, "a quote that never closes");
    }
  }
  char* mark = from;
  while (mark != end && *mark != ',' && *mark != '\n') ++mark;
  if (*mark != ',' && mark > from && mark[-1] == '\r') mark[-1] = '\0';
  return mark;
}

void TableData::fault(std::size_t inLine, std::string what) {
  if (++faults == 1) firstFault = "line " + std::to_string(inLine) + ": " + what;
}

Cell TableRow::operator[](std::string_view column) const {
  if (!table) return {};
  const auto found = table->columnOf.find(column);
  if (found != table->columnOf.end()) return table->cell(row, found->second);
  if (!table->columnsMissed.contains(column)) {
    table->columnsMissed.emplace(column);
    reportProblem("table ", table->name, " has no column ", column);
  }
  return {};
}

Cell TableRow::operator[](int column) const {
  const std::size_t index = static_cast<std::size_t>(column) - 1;
  return table && index < table->columns ? table->cell(row, index) : Cell();
}

const TableData& Table::data() const {
  // Never destroyed, for cells may be held by whatever ends with the program.
  static auto& tables = *new std::deque<TableData>;
  if (!loaded) loaded = &tables.emplace_back(name);
  return *loaded;
}

std::size_t Table::size() const { return data().rows; }

TableRow Table::find(std::string_view key) const {
  const TableData& table = data();
  const auto found = table.rowOf.find(key);
  return found == table.rowOf.end() ? TableRow() : TableRow(table, found->second);
}

TableRow Table::find(std::int64_t key) const {
  char digits[24];
  return find(std::string_view(digits, std::to_chars(digits, std::end(digits), key).ptr));
}
