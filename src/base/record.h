// Small JSON records, as web services and the device's SDK pass them.
#pragma once
#include <initializer_list>
#include <map>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

// Every value as a text; a member that isn't there is "".
class Record : public std::map<std::string, std::string, std::less<>> {
 public:
  std::string operator[](std::string_view member) const {
    const auto found = find(member);
    return found == end() ? "" : found->second;
  }
};

Record readRecord(std::string_view json);  // what is no record reads as an empty one
std::vector<Record> readRecords(
    std::string_view json);  // a list of them, or an object whose members they are
std::string writeRecord(std::initializer_list<std::pair<std::string_view, std::string_view>> members);
