#include "practice/accounts.h"

#include <algorithm>
#include <nlohmann/json.hpp>
#include <optional>

#include "base/classes.h"
#include "base/client.h"
#include "base/screen_stack.h"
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
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(PracticeAccount, characters)

namespace {

using Accounts = std::map<std::string, PracticeAccount>;
Accounts accounts;

// All accounts that are saved on this device, also by other clients, as they were last read or written. A later version may have
// saved some that this one can't read, and fields that it doesn't know. They stay as they are.
struct {
  std::string text = "{}";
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

std::optional<PracticeAccount> readAccount(const json& saved) {
  try {
    auto account = saved.get<PracticeAccount>();
    const auto isOfKnownClass = [](const auto& character) {
      return character.second.job >= 0 && character.second.job < std::ssize(classNames);
    };
    if (std::ranges::all_of(account.characters, isOfKnownClass)) return account;
  } catch (const json::exception&) {
  }
  return {};
}

// Takes over what other clients have changed.
void read(const std::optional<std::string>& content) {
  std::string text = content.value_or("{}");
  if (text == kept.text) return;
  json all = json::parse(text, nullptr, /*allow_exceptions=*/false);
  if (!all.is_object()) {
    setAside(file);
    PushMsg("存档已损坏，无法读取原有角色！");
    all = json::object();
  }
  const json before = std::exchange(kept.accounts, std::move(all));
  kept.text = std::move(text);
  for (const auto& [name, account] : kept.accounts.items())
    if (name != playing.account && account != before.value(name, json()))
      if (std::optional<PracticeAccount> known = readAccount(account)) accounts[name] = *std::move(known);
}

// Adds what a later version has saved of the account and this one doesn't know.
void addUnknown(json& account, const json& saved) {
  account.insert(saved.begin(), saved.end());
  const auto characters = saved.find("characters");
  if (characters == saved.end()) return;
  for (json& character : account["characters"])
    for (const json& before : *characters)
      if (before[0] == character[0]) character[1].insert(before[1].begin(), before[1].end());
}

// Tells the player, but not again with each of many attempts.
void complain(const char* words) {
  static std::map<std::string, Timer> told;
  if (Timer& lately = told[words]; !lately.running()) {
    PushMsg(words);
    lately = after(60, [] {});
  }
}

const Listening atTheEnd = clientEnds.listen(saveAccounts);

}  // namespace

std::map<std::string, PracticeAccount>& practiceAccounts() {
  [[maybe_unused]] static const bool begun = (read(readSaved(file)), true);
  return accounts;
}

bool renewAccounts() {
  const std::optional<std::string> content = readSaved(file);
  if (!content && isSaved(file)) {  // all accounts would look empty, and be saved like that
    complain("存档正被其他程序占用，暂时无法读取！");
    return false;
  }
  read(content);
  return true;
}

bool isAccountTooNew(const std::string& name) {
  const auto saved = kept.accounts.find(name);
  return saved != kept.accounts.end() && !readAccount(*saved);
}

bool takeAccount(const std::string& name) {
  std::shared_ptr<void> seat = claimSaved(seatOf(name));
  if (!seat) {
    writeSaved(wishFor(name));
    return false;
  }
  if (!renewAccounts()) return false;
  removeSaved(wishFor(name));
  playing = {name, std::move(seat)};
  return true;
}

bool isAccountWanted() { return readSaved(wishFor(playing.account)).has_value(); }

void leaveAccount() {
  saveAccounts();
  playing = {};
}

const std::string& playedAccount() { return playing.account; }

void saveAccounts() {
  if (playing.account.empty()) return;
  json played = practiceAccounts()[playing.account];
  if (const auto before = kept.accounts.find(playing.account); before != kept.accounts.end()) {
    addUnknown(played, *before);
    if (played == *before) return;
  }
  json all;
  std::string text;
  const bool saved = changeSaved(file, [&](const std::optional<std::string>& content) {
    read(content);
    all = kept.accounts;
    all[playing.account] = played;
    return text = all.dump(1, ' ', false, json::error_handler_t::replace);
  });
  if (saved) kept = {std::move(text), std::move(all)};
  else complain("进度无法保存，请检查存储空间！");
}
// Saving takes a while, so this doesn't happen too often.
void saveAccountsSoon() {
  static Timer soon;
  if (!soon.running()) soon = after(10, saveAccounts);
}
