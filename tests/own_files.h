// Gives the test a folder of its own, for files that the client finds and for those that it saves.
#pragma once
#include <SDL_stdinc.h>
#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <random>
#include <sstream>
#include <string>
#include <vector>

#include "engine/files.h"
#include "engine/log.h"

inline std::string newFolder(const std::string& number = std::to_string(std::random_device()())) {
  const std::string path = (std::filesystem::temp_directory_path() / ("client" + number)).generic_string();
  std::filesystem::create_directory(path);
  return path;
}

class OwnFiles {
 public:
  OwnFiles() {
    addSearchPath(folder);
    setWritableFolder(folder + "/saved");
    watchLog([this](Severity severity, const std::string& line) {
      if (severity == Severity::problem) problems.push_back(line);
    });
  }
  ~OwnFiles() {
    watchLog({});
    std::error_code ignored;  // on Windows, files that the client still uses, such as its account, are left behind
    if (!others) std::filesystem::remove_all(folder, ignored);
  }

  // Lets clients that the test starts from now on use the same folder, as if they were on the same device.
  void shareWithOthers() const { SDL_setenv(variable, number.c_str(), true); }
  // Runs a disabled test of the same program as another client on this device. Returns whether it succeeds.
  bool runElsewhere(const std::string& test) const {
    shareWithOthers();
    const std::string client = '"' + testing::internal::GetArgvs()[0] + '"';  // there may be spaces in its path
    return std::system((client + " --gtest_filter=" + test + " --gtest_also_run_disabled_tests --gtest_brief=1").c_str()) == 0;
  }

  void write(const std::string& name, const std::string& content) const {
    const std::filesystem::path path = std::filesystem::path(folder) / std::u8string(name.begin(), name.end());
    std::filesystem::create_directories(path.parent_path());
    std::ofstream(path, std::ios::binary) << content;
  }

  // Writes a table with the test's own rows. It also gets all columns of the shipped table that `csv` lacks, so that new columns
  // don't break any test.
  void writeTable(const std::string& name, const std::string& csv) const {
    const std::string file = "tables/" + name + ".csv";
    std::string columns = csv.substr(0, csv.find('\n'));
    std::ifstream shipped(RESOURCES "/" + file);
    std::string header;
    std::getline(shipped, header);
    std::istringstream names(header);
    for (std::string column; std::getline(names, column, ',');)
      if (("," + columns + ",").find("," + column + ",") == std::string::npos) columns += "," + column;
    write(file, columns + csv.substr(csv.find('\n')));
  }

  static constexpr char variable[] = "CLIENT_TEST_FOLDER";
  const char* const others = SDL_getenv(variable);
  const std::string number = others ? others : std::to_string(std::random_device()());
  const std::string folder = newFolder(number);
  std::vector<std::string> problems;
};
