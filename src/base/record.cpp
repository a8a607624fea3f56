#include "base/record.h"

#include <nlohmann/json.hpp>

Record readRecord(std::string_view json) {
  Record record;
  const auto flat = [](int depth, nlohmann::json::parse_event_t, const nlohmann::json&) {
    return depth <= 1;
  };
  const nlohmann::json read = nlohmann::json::parse(json, flat, /*allow_exceptions=*/false);
  if (!read.is_object()) return record;
  for (const auto& [member, value] : read.items())
    if (!value.is_null()) record.emplace(member, value.is_string() ? value.get<std::string>() : value.dump());
  return record;
}

std::string writeRecord(std::initializer_list<std::pair<std::string_view, std::string_view>> members) {
  nlohmann::ordered_json record = nlohmann::ordered_json::object();
  for (const auto& [member, value] : members) record[std::string(member)] = value;
  return record.dump(-1, ' ', false, nlohmann::json::error_handler_t::replace);
}
