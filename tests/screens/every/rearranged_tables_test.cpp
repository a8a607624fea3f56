// The client reads the same from a table whatever the order of its rows and columns is, and whatever program has saved it.
#include <sys/wait.h>
#include <unistd.h>

#include <iomanip>
#include <numeric>
#include <set>

#include "base/random.h"
#include "base/tables.h"
#include "reading.h"

namespace {

class RearrangedTables : public Reading {
 protected:
  // Reverses the order of rows and columns, and writes the table like a spreadsheet program does.
  void rearrange(const std::string& table) const {
    // Some of their columns are found by their place
    static const std::set<std::string> knownByPlace{"exp", "jiulongbi", "refine", "systemmessage"};
    std::ifstream file(RESOURCES "/tables/" + table + ".csv");
    std::string header;
    std::getline(file, header);
    std::vector<std::string> names;
    std::istringstream all(header + ',');  // the last columns of some tables have no names
    for (std::string name; std::getline(all, name, ',');) names.push_back(name);

    std::vector<int> columns(names.size());
    std::iota(columns.begin(), columns.end(), 1);
    if (!knownByPlace.contains(table)) std::reverse(columns.begin() + 1, columns.end());
    const auto line = [&](const auto& cell) {
      std::ostringstream text;
      for (const int column : columns) text << std::quoted(std::string(cell(column)), '"', '"') << ',';
      return text.str() + "\"\"\r\n";
    };
    std::string rows;
    for (const TableRow row : Table(table.c_str())) rows = line([&](int column) { return row[column].text(); }) + rows;
    write("rearranged/tables/" + table + ".csv", "\xEF\xBB\xBF" + line([&](int column) { return names[column - 1]; }) + rows);
  }
};

TEST_F(RearrangedTables, AllScreensSayTheSame) {
  randomNumber(0, 1);  // both clients get the same random numbers from here on
  const std::string said = folder + "/said";
  const pid_t other = fork();  // the other client plays with the shipped tables
  if (other) {
    for (const auto& file : std::filesystem::directory_iterator(RESOURCES "/tables")) rearrange(file.path().stem());
    addUpdates(folder + "/rearranged");  // the tables are read again, but not by the other client
  } else {
    setWritableFolder(folder + "/saved by the other");
  }
  enterPracticeWorld();
  Screens screens = readScreens();
  if (!other) {
    std::ofstream file(said, std::ios::binary);
    for (const auto& [screen, texts] : screens)
      for (const std::string& text : texts) file << screen << '\0' << text << '\0';
    file.close();
    _exit(0);
  }
  waitpid(other, nullptr, 0);
  Screens shipped;
  std::ifstream file(said, std::ios::binary);
  for (std::string screen, text; std::getline(file, screen, '\0') && std::getline(file, text, '\0');)
    shipped[screen].push_back(text);
  EXPECT_GT(shipped.size(), 300u);
  shipped.erase("Activity_LuckyStar");  // its cards are shuffled each time
  for (const auto& [screen, texts] : shipped) EXPECT_EQ(screens[screen], texts) << screen;
}

}  // namespace
