/*
 * Checks how CSV tables are read, looked up and turned into numbers, and which problems are
 * recorded on the way. The fixture writes each content to a file of its own and has the table used
 * once, so a test can compare the returned table with files.problems. Those lines pile up during a
 * test, so tests that compare them case by case clear them first. The Cell tests at the end need
 * no files: they convert, compare and combine single cells.
 */
#include "base/tables.h"

#include <gmock/gmock.h>

#include <deque>

#include "base/globals.h"
#include "base/text.h"
#include "own_files.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

struct Tables : testing::Test {
  // Returns a table with this content. Problems with it are recorded.
  const Table& read(const std::string& content) {
    // The count of tables so far makes the name unique: the first read of a test gives t0, the
    // next t1. Expected messages rely on this.
    const std::string name = "t" + std::to_string(tables.size());
    files.write("tables/" + name + ".csv", content);
    const Table& table = tables.emplace_back(names.emplace_back(name).c_str());
    // The result is dropped: this use is there so that the file's problems are on record before
    // the caller looks at them.
    table.size();
    return table;
  }
  std::string keys(const Table& table) {
    std::string all;
    for (const TableRow row : table) all += row.key() + ";";
    return all;
  }

  OwnFiles files;
  // Growing a deque at its end leaves its elements in place, so references from read() and the
  // c_str() pointers stay valid while a test reads more tables. A vector would move them.
  std::deque<std::string> names;
  std::deque<Table> tables;
};

TEST_F(Tables, CellsAreFoundByKeyAndHeader) {
  // The content mixes CRLF and LF, starts with a byte order mark and ends without a line end. The
  // blank line and the one with only commas yield neither a row nor a problem.
  const Table& table = read(
      "\xEF\xBB\xBF编号,名称|name,\"a,b\",说明\r\n"
      "10,剑,1,\"第一行,\r\n第二行 \"\"引\"\"\"\r\n"
      "\r\n"
      ",,,\n"
      "2,,\"\"\n"
      "x|y,弓,3,末");
  EXPECT_THAT(files.problems, IsEmpty());
  EXPECT_EQ(keys(table), "2;10;x|y;");  // whatever the order of the file
  EXPECT_EQ(table.size(), 3u);
  EXPECT_EQ(table[10]["说明"], "第一行,\n第二行 \"引\"");
  EXPECT_EQ(table["10"]["名称|name"], "剑");
  EXPECT_EQ(table[table[10].key()]["a,b"], "1");
  EXPECT_EQ(table["x|y"]["说明"], "末");
  // Column numbers count from 1, so 2 is the name. That is why column 0 is empty in the next test,
  // like a column past the last.
  EXPECT_EQ(table["x|y"][2], "弓");
  EXPECT_TRUE(table.has(2));
  EXPECT_EQ(table[2]["说明"], "");
}

TEST_F(Tables, WhatIsMissingIsEmptyAndSaidOnce) {
  const Table& table = read("id,a\n1,x\n");
  EXPECT_FALSE(table.has(7));
  EXPECT_FALSE(table[7]);
  EXPECT_EQ(table[7]["a"], "");
  EXPECT_EQ(table[7].key(), "");
  EXPECT_EQ(table[1][3], "");
  EXPECT_EQ(table[1][0], "");
  EXPECT_THAT(files.problems, IsEmpty());
  // A missing row or column number is silent, but a missing column name is recorded, and three
  // requests leave one line.
  for (int i = 0; i < 3; ++i) EXPECT_EQ(table[1]["b"], "");
  EXPECT_THAT(files.problems, ElementsAre("table t0 has no column b"));

  const Table missing("nowhere");
  EXPECT_EQ(missing[1]["a"], "");
  EXPECT_EQ(missing.size(), 0u);
  EXPECT_THAT(files.problems, ElementsAre(HasSubstr("t0"), "table nowhere is missing"));
}

TEST_F(Tables, AConstantThatIsMissingIsNamedOnce) {
  files.write("tables/quanju.csv", "编号,值(必填)|value\n1,40\n");
  EXPECT_EQ(globalValue(Global::levelToChoosePkMode), 40);
  // The file only has the key 1, so this constant falls back to 0.
  for (int i = 0; i < 2; ++i) EXPECT_EQ(globalValue(Global{2}), 0);
  EXPECT_THAT(files.problems, ElementsAre("table quanju has no row 2"));
}

TEST_F(Tables, BrokenFilesGiveOneLineAndTheirGoodRows) {
  const struct {
    const char* content;
    const char* line;
    const char* keys;
  } cases[] = {
      {"id,a\n1,x\n1,y\n2,z\n", "line 3: the key 1 comes twice", "1;2;"},
      {"id,a\n1,\"x\ny\"\n2,x,y\n3,\n", "line 4: more cells than columns", "1;2;3;"},
      {"id,a\n1,x\n2,\"y\n3,z\n", "line 3: a quote that never closes", "1;2;3;"},
      {"id,a\n1,\"x\"y\n2,z\n", "line 2: text behind a closing quote", "1;2;"},
      {"id,a\n,x\n2,z\n", "line 2: a row without a key", "2;"},
      {"id,a,a\n2,z,z\n", "line 1: two columns are called a", "2;"},
      {"id,a\n1,x\n1,x\n1,x\n", "line 3: the key 1 comes twice; faults in all: 2", "1;"},
      {"id,\xB5\xC8\xBC\xB6\n1,x\n", "line 1: this is no UTF-8", "1;"},
      {"id;a\n1;x\n", "line 1: no commas stand between the cells", "1;x;"},
      {"", "line 1: it is empty", ""},
      {"id,a\r1,x\r1,y\r", "line 3: the key 1 comes twice", "1;"},  // line ends of old spreadsheet programs
  };
  for (const auto& [content, line, rows] : cases) {
    files.problems.clear();
    EXPECT_EQ(keys(read(content)), rows) << content;
    EXPECT_THAT(files.problems, ElementsAre("tables/" + names.back() + ".csv, " + line));
  }
  // Only the number of rows counts here; a header alone has none.
  for (const char* content : {"", "\n", "\xEF\xBB\xBF", "id", "id\n"}) EXPECT_EQ(read(content).size(), 0u);
}

TEST_F(Tables, NumbersThatNobodyCanReadAreNamed) {
  const auto with = [](std::string cell) { return "id,价格\n1,200\n2,5-26\n3," + cell + "\n4,0\n5,\n6,30|1.5\n"; };
  for (const std::string cell :
       {"1O0", "O5", " 100", "１００", "\"1,000\"", "\"12,345,678\"", "5月26日", "26-May", "￥200", "10万"}) {
    files.problems.clear();
    read(with(cell));
    // The message puts quotes around the cell's text. A cell that is quoted in the file already
    // looks like that; the others get their quotes here.
    const std::string text = cell.front() == '"' ? cell : '"' + cell + '"';
    EXPECT_THAT(files.problems,
                ElementsAre("tables/" + names.back() + ".csv, line 4: in 价格 stands " + text + ", which is no number"));
  }
  files.problems.clear();
  read("id,属性\n1,5月26日\n2,26-Jun\n3,5-32\n");
  EXPECT_THAT(files.problems, ElementsAre(HasSubstr("line 2: in 属性 stands \"5月26日\"")));
  files.problems.clear();
  read("id,价格\n1,   5\n2, 100\n");
  EXPECT_THAT(files.problems, ElementsAre(HasSubstr("line 2: in 价格 stands \"   5\"")));
  files.problems.clear();
  // Nothing is cleared between these reads, so a complaint about any one of them fails the check
  // at the end. "60,70" passes, unlike "1,000" above, where three digits follow the comma.
  for (const char* cell : {"-1", "1E+12", "701001-5|702003-2", "12级", "图", "gem1_2", "\"60,70\"", "2026-12-1-10-0"})
    read(with(cell));
  read("id,icon\n1,0\n2,gem1\n3,gem2\n4,w100\n5,0\n");
  EXPECT_THAT(files.problems, IsEmpty());
}

// Only when a cell is used does the client know whether it has to be a number.
TEST_F(Tables, WordsThatServeAsANumberAreNamedOnce) {
  const Table& table = read("id,价格,途径\n7,免费,图\n8,200,f94|38\n");
  EXPECT_EQ(table[7]["价格"].text(), "免费");
  EXPECT_THAT(files.problems, IsEmpty());
  for (int i = 0; i < 2; ++i) {
    // Taking the text was silent; the conversion to a number gives 0 and records the line, once
    // for both rounds.
    EXPECT_EQ(int(table[7]["价格"]), 0);
    EXPECT_EQ(int(Split(table[8]["途径"], "|")[0]), 0) << "a piece may be either";
  }
  EXPECT_THAT(files.problems, ElementsAre("table t0, row 7: in 价格 stands \"免费\", which is no number"));
}

TEST_F(Tables, AreIndexedByTheirColumns) {
  // Rows 2 and 4 share the values 1 and 1: a call returns the first of them, all() returns both.
  // Values may be numbers or texts. One value for two columns finds nothing, rather than every row
  // that begins with it.
  const TableIndex index(read("id,职业,等级\n1,0,1\n2,1,1\n3,0,2\n4,1,1\n"), {"职业", "等级"});
  EXPECT_EQ(index(0, 2).key(), "3");
  EXPECT_EQ(index("1", 1).key(), "2");
  EXPECT_EQ(index.all(1, 1).size(), 2u);
  EXPECT_FALSE(index(2, 1));
  EXPECT_TRUE(index.all(1).empty());
}

TEST(Cell, IsTheNumberThatItsTextMeans) {
  // This is 2^53 + 1, which no double can hold, so whole numbers must not pass through one.
  EXPECT_EQ(std::int64_t(Cell("9007199254740993")), 9007199254740993);
  EXPECT_EQ(std::int64_t(Cell("1E+12")), 1000000000000);
  // Values out of range stop at the nearest limit instead of wrapping: -5 as an unsigned byte
  // gives 0, not 251.
  EXPECT_EQ(int(Cell("99999999999")), 2147483647);
  EXPECT_EQ(std::uint8_t(Cell("-5")), 0);
  EXPECT_EQ(int(Cell("2.9")), 2);
  EXPECT_EQ(float(Cell("2.5")), 2.5f);
  EXPECT_EQ(int(Cell("12级")), 12);
  EXPECT_EQ(int(Cell("级")), 0);
  EXPECT_EQ(std::int64_t(Cell("1e300")), 9223372036854774784);
  // The C library's number parsing would take the first three letters for infinity.
  EXPECT_EQ(double(Cell("infernal")), 0);
  EXPECT_FALSE(Cell("0"));
  EXPECT_FALSE(Cell(""));
  EXPECT_TRUE(Cell("图"));
}

TEST(Cell, IsComparedExactlyWithLargeIds) {
  const Cell id("9007199254740993");
  EXPECT_TRUE(id == 9007199254740993);
  EXPECT_FALSE(id == 9007199254740992);
  EXPECT_TRUE(id > 9007199254740992);
  // The fraction counts in comparisons, although a conversion to int cuts it off.
  EXPECT_FALSE(Cell("2.5") == 2);
  EXPECT_TRUE(Cell("2.5") > 2);
  // Between plain integers, -1 would first become a huge unsigned number and the comparison would
  // be false.
  EXPECT_TRUE(Cell("-1") < 0u);
}

TEST(Cell, StandsWhereTextsAndNumbersDo) {
  const Cell price("12"), name("剑");
  struct Item {
    int price;
    std::string name;
  };
  const Item item{price, name};
  EXPECT_EQ(item.price, 12);
  EXPECT_EQ(item.name, "剑");
  EXPECT_TRUE(price > 3 && 3 < price && price == 12 && price != 0 && price == "12");
  // 24 - 1.5 + 1 = 23.5.
  EXPECT_EQ(2 * price - 1.5 + price / price, 23.5);
  EXPECT_EQ("买" + name + std::string("吗"), "买剑吗");
}

}  // namespace
