#include "practice/accounts.h"

#include <nlohmann/json.hpp>

#include "engine/files.h"

using nlohmann::json;

namespace {
constexpr char file[] = "practice.json";
std::string saved;
}  // namespace

NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(PracticeCharacter, id, name, sex, job)
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(PracticeAccount, token, characters)

void loadAccounts() {
  practiceAccounts.clear();
  saved = readSaved(file).value_or("{}");
  try {
    json::parse(saved).get_to(practiceAccounts);
  } catch (const json::exception&) {
    practiceAccounts.clear();
    setAside(file);
  }
}

void saveAccounts() {
  std::string now = json(practiceAccounts).dump(1, ' ', false, json::error_handler_t::replace);
  if (now == saved) return;
  save(file, now);
  saved = std::move(now);
}
