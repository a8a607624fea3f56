// Flat JSON objects, as web services and platform SDKs exchange them.
#pragma once
#include <initializer_list>
#include <map>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

// All values are texts; a missing member reads as "".
class Record : public std::map<std::string, std::string, std::less<>> {
 public:
  std::string operator[](std::string_view member) const {
    const auto found = find(member);
    return found == end() ? "" : found->second;
  }
};

Record readRecord(std::string_view json);                // malformed text gives an empty record
std::vector<Record> readRecords(std::string_view json);  // reads an array of objects, or an object whose members are objects
std::string writeRecord(std::initializer_list<std::pair<std::string_view, std::string_view>> members);
