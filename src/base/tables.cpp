#include "base/tables.h"

#include <algorithm>
#include <charconv>
#include <cstring>
#include <deque>
#include <ranges>
#include <set>
#include <tuple>
#include <vector>

#include "base/misread.h"
#include "engine/change.h"
#include "engine/files.h"
#include "engine/from_files.h"
#include "engine/log.h"
#include "engine/utf8.h"

namespace {

constexpr bool isDigit(char c) { return c >= '0' && c <= '9'; }

// The content of a cell: one or several numbers, words, or a spoilt number. Numbers are spoilt by typing errors ("1O0", "１００"),
// by units ("￥5", "10万"), and by spreadsheets, which write "1,000", or "5月26日" and "26-May" for "5-26". `padded` is a number with
// spaces around it, which doesn't compare equal to one without.
enum class Content { numbers, words, spoilt, date, padded };
Content contentOf(std::string_view text) {
  const auto isPlain = [](char c) { return isDigit(c) || c == '-' || c == '|' || c == ':' || c == '.'; };
  if (std::ranges::all_of(text, isPlain)) return Content::numbers;
  const std::size_t first = text.find_first_not_of(' '), last = text.find_last_not_of(' ');
  if (last < text.npos && last + 1 - first < text.size() && std::ranges::all_of(text.substr(first, last + 1 - first), isPlain))
    return Content::padded;
  constexpr std::string_view wideDigits = "０１２３４５６７８９";
  if (text.size() > 2 && wideDigits.find(text.substr(0, 3)) != wideDigits.npos) return Content::spoilt;
  for (const std::string_view sign : {"￥", "¥", "$", "千", "万", "亿"}) {
    std::string_view number = text;
    if (text.starts_with(sign)) number.remove_prefix(sign.size());
    else if (text.ends_with(sign)) number.remove_suffix(sign.size());
    if (number.size() < text.size() && !number.empty() && std::ranges::all_of(number, isPlain)) return Content::spoilt;
  }
  if (!isDigit(text.front()) && !(text.size() > 1 && isDigit(text[1]))) return Content::words;
  double number = 0;  // for forms such as 1E+12
  if (std::from_chars(text.data(), text.data() + text.size(), number).ptr == text.data() + text.size()) return Content::numbers;

  const auto isTyped = [](char c) {
    return isDigit(c) || c == ' ' || c == '-' || c == '.' || ((c | 0x20) >= 'a' && (c | 0x20) <= 'z');
  };
  const auto isInThousands = [&](const char& c) { return (text.data() + text.size() - &c) % 4 == 0 ? c == ',' : isDigit(c); };
  const bool typed = std::ranges::all_of(text, isTyped);
  const bool endsInMonth = typed && text.size() > 4 && text[text.size() - 4] == '-' && !isDigit(text.back());
  if (endsInMonth || (text.ends_with("日") && text.find("月") != text.npos)) return Content::date;
  const bool spoilt = typed || std::ranges::all_of(text, isInThousands);
  return spoilt ? Content::spoilt : Content::words;
}

}  // namespace

// Keeps the file in one buffer, in which every cell is terminated by a zero byte. So only the cells' offsets have to be stored.
struct TableData {
  explicit TableData(const char* name);
  TableData(const TableData&) = delete;

  Cell cell(std::size_t row, std::size_t column) const { return Cell(buffer.data() + places[(row + 1) * columns + column]); }
  // The slot of the key's row, or the free slot where it would go. Most keys are consecutive numbers, and get consecutive slots.
  std::size_t slotOf(std::string_view key) const {
    std::size_t number = 0;
    const auto [stop, error] = std::from_chars(key.data(), key.data() + key.size(), number);
    if (stop != key.data() + key.size() || error != std::errc()) number = std::hash<std::string_view>()(key);
    std::size_t slot = number % slots.size();
    while (slots[slot] && cell(slots[slot] - 1, 0) != key) slot = slot + 1 < slots.size() ? slot + 1 : 0;
    return slot;
  }
  std::string_view textAt(std::size_t place) const { return buffer.data() + places[place]; }
  void readRows();
  char* readLine(char* next);
  void readHeader();
  bool keepRow(std::size_t inLine, std::size_t firstCell);
  void look(std::size_t inLine, std::size_t firstCell);
  void findSpoiltNumbers();
  void sortRows();
  char* readCell(char* cell);
  void reportWords(std::string_view text) const;
  void fault(std::size_t inLine, std::string what);

  const std::string name;
  const int generation = filesGeneration();
  std::string buffer;
  std::vector<std::uint32_t> places;  // offsets of the headers, then of the cells, row by row
  std::size_t columns = 0;
  std::size_t rows = 0;
  std::unordered_map<std::string_view, std::uint32_t> columnOf;
  std::vector<std::uint32_t> slots;  // hash table of the rows by their keys; row number + 1, or 0 where free
  mutable std::set<std::string, std::less<>> columnsMissed;

  struct Column {
    std::size_t numbers = 0, spoilt = 0;
    std::size_t line = 0, cell = 0;  // the first spoilt cell of the column
    bool words = false, dates = false, padded = false;
  };
  std::vector<Column> contents;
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
  findSpoiltNumbers();
  sortRows();
  if (faults == 1) reportProblem("tables/", name, ".csv, ", firstFault);
  if (faults > 1) reportProblem("tables/", name, ".csv, ", firstFault, "; faults in all: ", faults);
}

void TableData::readRows() {
  char* const end = buffer.data() + buffer.size();
  char* next = buffer.data() + (buffer.starts_with("\xEF\xBB\xBF") ? 3 : 0);
  if (!std::memchr(next, '\n', end - next)) std::replace(next, end, '\r', '\n');  // the line ends of old spreadsheets
  if (next == end) fault(line, "it is empty");

  std::size_t mostRows = 1;
  for (void* at = next; (at = std::memchr(at, '\n', end - static_cast<char*>(at)));) {
    ++mostRows;
    at = static_cast<char*>(at) + 1;
  }
  slots.resize(2 * mostRows + 1);

  if (next < end) next = readLine(next);
  readHeader();
  places.reserve(columns * (mostRows + 1));
  while (next < end) {
    const std::size_t first = places.size(), rowLine = line;
    next = readLine(next);
    const bool isKept = keepRow(rowLine, first);
    // Cells that are missing at the end of a row are empty: they point to the zero byte after the file's end.
    places.resize(isKept ? first + columns : first, static_cast<std::uint32_t>(buffer.size()));
    if (isKept) look(rowLine, first);
  }
}

// Adds the places of a line's cells, and returns where the next line begins.
char* TableData::readLine(char* next) {
  for (;;) {
    places.push_back(static_cast<std::uint32_t>(next - buffer.data()));
    char* const end = readCell(next);
    const char mark = std::exchange(*end, '\0');
    next = end + 1;
    if (mark == '\n') ++line;
    if (mark != ',') return next;
  }
}

void TableData::readHeader() {
  columns = places.size();
  contents.resize(columns);
  if (columns == 1 && textAt(0).find_first_of(";\t") != std::string_view::npos) fault(1, "no commas stand between the cells");
  for (std::size_t i = 0; i < columns; ++i) {
    if (!isUtf8(textAt(i))) fault(1, "this is no UTF-8");
    if (!columnOf.emplace(textAt(i), i).second && !textAt(i).empty())
      fault(1, "two columns are called " + std::string(textAt(i)));
  }
}

// Registers the row whose cells have just been read. Returns false for a row that is left out.
bool TableData::keepRow(std::size_t inLine, std::size_t firstCell) {
  if (std::all_of(places.begin() + firstCell, places.end(), [&](auto at) { return !buffer[at]; })) return false;
  if (places.size() - firstCell > columns) fault(inLine, "more cells than columns");
  const std::string_view key = textAt(firstCell);
  if (key.empty()) {
    fault(inLine, "a row without a key");
    return false;
  }
  std::uint32_t& slot = slots[slotOf(key)];
  if (slot) {
    fault(inLine, "the key " + std::string(key) + " comes twice");
    return false;
  }
  slot = static_cast<std::uint32_t>(++rows);
  return true;
}

void TableData::look(std::size_t inLine, std::size_t firstCell) {
  for (std::size_t i = 0; i < columns; ++i) {
    Column& column = contents[i];
    const char* const text = buffer.data() + places[firstCell + i];
    if (column.words || !*text) continue;
    const Content content = contentOf(text);
    column.words = content == Content::words;
    column.numbers += content == Content::numbers;
    column.dates |= content == Content::date;
    column.padded |= content == Content::padded;
    if (content == Content::numbers || content == Content::words) continue;
    if (++column.spoilt == 1) {
      column.line = inLine;
      column.cell = firstCell + i;
    }
  }
}

// Reports spoilt numbers: a few words in a column of numbers are mistakes. Dates are reported beside any other number, since a
// spreadsheet changes every cell that looks like a date; padded numbers always.
void TableData::findSpoiltNumbers() {
  for (std::size_t i = 0; i < columns; ++i) {
    const Column& column = contents[i];
    const std::size_t numbersAtLeast = column.padded ? 0 : column.dates ? 1 : 4 * column.spoilt;
    if (column.words || column.spoilt == 0 || column.numbers < numbersAtLeast) continue;
    fault(column.line, "in " + std::string(buffer.data() + places[i]) + " stands \"" + (buffer.data() + places[column.cell]) +
                           "\", which is no number");
  }
}

// Sorts the rows by their keys, numbers first, then texts, since the file may have any order.
void TableData::sortRows() {
  using Key = std::tuple<bool, std::int64_t, std::string_view, std::uint32_t>;  // whether it is a text, number, text, row
  const auto keyOf = [this](std::uint32_t row) {
    const Cell key = cell(row, 0);
    std::int64_t number = 0;
    const auto [stop, error] = std::from_chars(key.data(), key.data() + key.size(), number);
    const bool isText = stop != key.data() + key.size() || error != std::errc();
    return Key(isText, isText ? 0 : number, key.text(), row);
  };
  const auto inFile = std::views::iota(0U, static_cast<std::uint32_t>(rows)) | std::views::transform(keyOf);
  if (std::ranges::is_sorted(inFile)) return;  // most files are, and this check needs no memory for the keys
  std::vector<Key> keys(inFile.begin(), inFile.end());
  std::ranges::sort(keys);
  std::vector<std::uint32_t> sorted(places.begin(), places.begin() + columns), rowNow(rows + 1);
  sorted.reserve(places.size());
  for (const auto& [isText, number, text, row] : keys) {
    rowNow[row + 1] = static_cast<std::uint32_t>(sorted.size() / columns);
    const auto first = places.begin() + (row + 1) * columns;
    sorted.insert(sorted.end(), first, first + columns);
  }
  places = std::move(sorted);
  for (std::uint32_t& slot : slots) slot = rowNow[slot];
}

// Unquotes the cell in place and returns the position of the comma, line break or end of file after it.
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
        if (*read == '"') ++read;  // a doubled quote stands for one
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
  if (!table || row >= table->rows) return {};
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
  return table && row < table->rows && index < table->columns ? table->cell(row, index) : Cell();
}

// Reports words where a number is asked for. Only whole cells: pieces of a cell may be either.
void TableData::reportWords(std::string_view text) const {
  const auto place = std::ranges::find(places, static_cast<std::uint32_t>(text.data() - buffer.data()));
  const std::size_t index = place - places.begin();
  if (index < columns || place == places.end() || text.data()[text.size()]) return;
  reportProblem("table ", name, ", row ", cell(index / columns - 1, 0).text(), ": in ", buffer.data() + places[index % columns],
                " stands \"", text, "\", which is no number");
}

namespace {

std::deque<TableData>& readTables() {
  // Never destroyed, since static objects may still hold cells when the program ends.
  static auto& tables = *new std::deque<TableData>;
  return tables;
}

}  // namespace

void reportWords(std::string_view cell) {
  static std::set<const char*> told;
  for (const TableData& table : readTables())
    if (const auto place = cell.data() - table.buffer.data(); place >= 0 && place < std::ssize(table.buffer))
      if (told.insert(cell.data()).second) table.reportWords(cell);
}

const TableData& Table::data() const {
  std::deque<TableData>& tables = readTables();
  if (!loaded || loaded->generation != filesGeneration()) loaded = &tables.emplace_back(name);
  return *loaded;
}

std::size_t Table::size() const { return data().rows; }

TableRow Table::find(std::string_view key) const {
  const TableData& table = data();
  const std::uint32_t row = table.slots.empty() ? 0 : table.slots[table.slotOf(key)];
  return row ? TableRow(table, row - 1) : TableRow();
}

TableRow Table::find(std::int64_t key) const {
  char digits[24];
  return find(std::string_view(digits, std::to_chars(digits, std::end(digits), key).ptr));
}

TableIndex::TableIndex(const Table& table, std::initializer_list<std::string_view> columns)
    : table(table), columns(columns.begin(), columns.end()) {}
TableIndex::~TableIndex() = default;

const std::vector<TableRow>& TableIndex::find(const std::vector<std::string>& values) const {
  if (changeTo(generation, filesGeneration())) rows.clear();
  if (rows.empty()) {
    for (const TableRow row : table) {
      std::vector<std::string> found;
      for (const std::string& column : columns) found.push_back(row[column]);
      rows[std::move(found)].push_back(row);
    }
  }
  static const std::vector<TableRow> none;
  const auto found = rows.find(values);
  return found == rows.end() ? none : found->second;
}
