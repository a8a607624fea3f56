#include "practice/accounts.h"

#include <nlohmann/json.hpp>

#include "base/client.h"
#include "engine/files.h"
#include "engine/timer.h"

using nlohmann::json;

namespace {

constexpr char file[] = "practice.json";
json saved = json::object();  // the accounts as they were here when last read or written

}  // namespace

NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(ItemRecord, i64ItemID, dwBaseID, dwCount, btLocation,
                                                EatLevel, dwLuaData, _suit, btIndex, _Parm8,
                                                _Parm4, _Parm5)
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(PracticeCharacter, id, name, sex, job, level, experience,
                                                vip, gold, ingots, items, newcomer, lastItem, sold, quests, hunted, refined,
                                                enhanced, activityClaims, pkValue, pkMode, mount, badges, stamina, stages,
                                                spiritRewards,
                                                abyssFloors, towerFloors, towerTop,
                                                slots, blessed, thundered, inscribed, godSuits, skills, skillSlots, automatic, dragonVeins,
                                                resources, grown, tookDownloadReward, bead, synthesised, guildStore, hasGuildStore, stall,
                                                stallIncome)
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(PracticeAccount, token, characters)

namespace {

using Accounts = std::map<std::string, PracticeAccount>;

// All that is kept on this device, also by other clients, as it was when last read or written.
struct {
  std::string text;
  json accounts = json::object();
} kept;
const json& readKept() {
  std::string text = readSaved(file).value_or("{}");
  if (text == kept.text) return kept.accounts;
  kept.accounts = json::object();
  try {
    json accounts = json::parse(text);
    static_cast<void>(accounts.get<Accounts>());
    kept.accounts = std::move(accounts);
  } catch (const json::exception&) {
    setAside(file);
  }
  kept.text = std::move(text);
  return kept.accounts;
}

// The accounts that haven't changed here: another client may have played them.
json playedElsewhere(const json& here) {
  json accounts = readKept();
  for (const auto& [name, account] : here.items())
    if (account != saved.value(name, json())) accounts.erase(name);
  return accounts;
}

const Listening atTheEnd = clientEnds.listen(saveAccounts);

}  // namespace

std::map<std::string, PracticeAccount>& practiceAccounts() {
  static Accounts accounts = [] {
    Accounts read = readKept().get<Accounts>();
    saved = read;
    return read;
  }();
  return accounts;
}

void renewAccounts() {
  const json here = practiceAccounts();
  const json elsewhere = playedElsewhere(here);
  for (const auto& [name, account] : elsewhere.items()) {
    if (account == here.value(name, json())) continue;
    practiceAccounts()[name] = account.get<PracticeAccount>();
    saved[name] = practiceAccounts()[name];
  }
}

void saveAccounts() {
  json here = practiceAccounts();
  if (here == saved) return;
  json all = here;
  all.update(playedElsewhere(here));
  std::string text = all.dump(1, ' ', false, json::error_handler_t::replace);
  if (!save(file, text)) return;
  saved = std::move(here);
  kept.text = std::move(text);
  kept.accounts = std::move(all);
}
// It takes a while, so not too often.
void saveAccountsSoon() {
  static Timer soon;
  if (!soon.running()) soon = after(10, saveAccounts);
}
