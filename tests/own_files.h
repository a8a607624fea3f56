// A folder of the test's own, with files that the client finds and a place where it saves.
#pragma once
#include <stdlib.h>

#include <filesystem>
#include <fstream>
#include <sstream>
#include <string>
#include <vector>

#include "engine/files.h"
#include "engine/log.h"

class OwnFiles {
 public:
  OwnFiles() {
    std::string pattern = std::filesystem::temp_directory_path() / "clientXXXXXX";
    folder = mkdtemp(pattern.data());
    addSearchPath(folder);
    setWritableFolder(folder + "/saved");
    watchLog([this](Severity severity, const std::string& line) {
      if (severity == Severity::problem) problems.push_back(line);
    });
  }
  ~OwnFiles() {
    watchLog({});
    std::filesystem::remove_all(folder);
  }

  void write(const std::string& name, const std::string& content) const {
    const std::filesystem::path path = std::filesystem::path(folder) / name;
    std::filesystem::create_directories(path.parent_path());
    std::ofstream(path, std::ios::binary) << content;
  }

  // A table with the test's own rows. It also has the columns that only the client's table names, so that no
  // test breaks when a feature adds one.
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

  std::string folder;
  std::vector<std::string> problems;
};
