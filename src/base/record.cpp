#include "base/record.h"

#include <nlohmann/json.hpp>

namespace {

// Keeps what is nested. If the parser had to drop that, it would search all earlier values again after each object.
nlohmann::json parse(std::string_view json) { return nlohmann::json::parse(json, nullptr, /*allow_exceptions=*/false); }

Record recordOf(const nlohmann::json& read) {
  Record record;
  if (!read.is_object()) return record;
  for (const auto& [member, value] : read.items())
    if (value.is_primitive() && !value.is_null())  // others may be nested too deeply for dump()
      record.emplace(member, value.is_string() ? value.get<std::string>() : value.dump());
  return record;
}

}  // namespace

Record readRecord(std::string_view json) { return recordOf(parse(json)); }

std::vector<Record> readRecords(std::string_view json) {
  std::vector<Record> records;
  const nlohmann::json read = parse(json);
  if (read.is_structured())
    for (const nlohmann::json& record : read)
      if (record.is_object()) records.push_back(recordOf(record));
  return records;
}

std::string writeRecord(std::initializer_list<std::pair<std::string_view, std::string_view>> members) {
  nlohmann::ordered_json record = nlohmann::ordered_json::object();
  for (const auto& [member, value] : members) record[std::string(member)] = value;
  return record.dump(-1, ' ', false, nlohmann::json::error_handler_t::replace);
}
