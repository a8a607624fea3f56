#include "practice/accounts.h"

#include <nlohmann/json.hpp>

#include "base/client.h"
#include "engine/files.h"
#include "engine/large_files.h"
#include "engine/timer.h"

using nlohmann::json;

namespace {

constexpr char file[] = "practice.json";

}  // namespace

NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(ItemRecord, i64ItemID, dwBaseID, dwCount, btLocation, EatLevel, dwLuaData, _suit,
                                                btIndex, _Parm8, _Parm4, _Parm5)
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(PracticeGuild::Member, id, rank, contribution)
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(PracticeGuild, id, name, rank, funds, gathered, members, applicants, comers)
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(PracticeCharacter, id, name, sex, job, level, experience, vip, gold, ingots,
                                                items, newcomer, veteran, lastItem, sold, quests, hunted, refined, enhanced,
                                                activityClaims, pkValue, pkMode, mount, badges, stamina, stages, spiritRewards,
                                                abyssFloors, towerFloors, towerTop, slots, blessed, thundered, inscribed,
                                                godSuits, skills, skillSlots, automatic, dragonVeins, resources, grown,
                                                tookDownloadReward, bead, synthesised, guild, contribution, contributed,
                                                guildsAsked, guildStore, stall, stallIncome)
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(PracticeAccount, token, characters)

namespace {

using Accounts = std::map<std::string, PracticeAccount>;
Accounts accounts;

// All accounts that are saved on this device, also by other clients, as they were last read or written.
struct {
  std::string text;
  json accounts = json::object();
} kept;

// The account that this client plays. While `seat` is held, no other client can play it.
struct {
  std::string account;
  std::shared_ptr<void> seat;
} playing;

std::string seatOf(const std::string& account) {
  return "playing/" + std::to_string(std::hash<std::string>()(account));  // not every account name can be a file name
}
std::string wishFor(const std::string& account) { return seatOf(account) + ".wanted"; }

// Takes over what other clients have changed.
void read(const std::optional<std::string>& content) {
  std::string text = content.value_or("{}");
  if (text == kept.text) return;
  const json before = std::exchange(kept.accounts, json::object());
  try {
    json all = json::parse(text);
    static_cast<void>(all.get<Accounts>());
    kept.accounts = std::move(all);
  } catch (const json::exception&) {
    setAside(file);
  }
  kept.text = std::move(text);
  for (const auto& [name, account] : kept.accounts.items())
    if (name != playing.account && account != before.value(name, json())) accounts[name] = account.get<PracticeAccount>();
}

const Listening atTheEnd = clientEnds.listen(saveAccounts);

}  // namespace

std::map<std::string, PracticeAccount>& practiceAccounts() {
  [[maybe_unused]] static const bool begun = (read(readSaved(file)), true);
  return accounts;
}

void renewAccounts() { read(readSaved(file)); }

bool takeAccount(const std::string& name) {
  std::shared_ptr<void> seat = claimSaved(seatOf(name));
  if (!seat) return writeSaved(wishFor(name)), false;
  removeSaved(wishFor(name));
  renewAccounts();
  playing = {name, std::move(seat)};
  return true;
}

bool isAccountWanted() { return readSaved(wishFor(playing.account)).has_value(); }

void leaveAccount() {
  saveAccounts();
  playing = {};
}

void saveAccounts() {
  if (playing.account.empty()) return;
  const json played = practiceAccounts()[playing.account];
  if (played == kept.accounts.value(playing.account, json())) return;
  json all;
  std::string text;
  const bool saved = changeSaved(file, [&](const std::optional<std::string>& content) {
    read(content);
    all = kept.accounts;
    all[playing.account] = played;
    return text = all.dump(1, ' ', false, json::error_handler_t::replace);
  });
  if (saved) kept = {std::move(text), std::move(all)};
}
// Saving takes a while, so this doesn't happen too often.
void saveAccountsSoon() {
  static Timer soon;
  if (!soon.running()) soon = after(10, saveAccounts);
}
