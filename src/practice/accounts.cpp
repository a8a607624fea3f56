#include "practice/accounts.h"

#include <nlohmann/json.hpp>

#include "engine/files.h"
#include "engine/timer.h"

using nlohmann::json;

namespace {
constexpr char file[] = "practice.json";
std::string saved;
}  // namespace

NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(ItemRecord, i64ItemID, dwBaseID, dwCount, btLocation,
                                                EatLevel, dwLuaData, _suit, btIndex, _Parm8,
                                                _Parm4, _Parm5)
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(PracticeCharacter, id, name, sex, job, level, experience,
                                                vip, gold, ingots, items, lastItem, sold, quests, hunted, refined,
                                                enhanced, activityClaims, pkValue, pkMode, mount, badges, stamina, stages,
                                                spiritRewards,
                                                abyssFloors, towerFloors, towerTop,
                                                slots, blessed, thundered, inscribed, godSuits, skills, skillSlots, automatic, dragonVeins,
                                                resources, grown, tookDownloadReward, bead, synthesised, guildStore, hasGuildStore, stall,
                                                stallIncome)
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(PracticeAccount, token, characters)

std::map<std::string, PracticeAccount>& practiceAccounts() {
  static auto accounts = [] {
    saved = readSaved(file).value_or("{}");
    try {
      return json::parse(saved).get<std::map<std::string, PracticeAccount>>();
    } catch (const json::exception&) {
      setAside(file);
      return std::map<std::string, PracticeAccount>();
    }
  }();
  return accounts;
}

void saveAccounts() {
  std::string now = json(practiceAccounts()).dump(1, ' ', false, json::error_handler_t::replace);
  if (now == saved) return;
  save(file, now);
  saved = std::move(now);
}
void saveAccountsSoon() {
  static Timer soon;
  if (!soon.running()) soon = after(1, saveAccounts);
}
