/*
 * Decides from the table functionopen whether a feature is open to the hero, and opens its screen
 * through an opener registered for its id. The check and the message to the player both rely on
 * missing, so they follow the same conditions. OpenPanelByFunctionId asks the gate first and looks
 * for an opener afterwards. refresh compares the present conditions with the last known ones and
 * raises functionsChanged when one differs.
 */
#include "state/function_gate.h"

#include <map>
#include <string>

#include "base/levels.h"
#include "base/per_login.h"
#include "base/server_clock.h"
#include "base/tables.h"
#include "engine/log.h"
#include "world/roles.h"

namespace {

auto& openers() {
  // Openers register from global objects in other files, whose order of construction isn't fixed,
  // so the map is made on first use. It is never deleted and stays usable while the program ends.
  static auto& openers = *new std::map<FunctionId, FunctionOpener::Open>;
  return openers;
}

PerLogin<std::map<FunctionId, FunctionGate::Uses>> usesToday;

struct Conditions {
  int level = 0, vip = 0, day = 0;
  bool operator==(const Conditions&) const = default;
};
Conditions present() {
  const RoleRef<HeroRecord> hero = PlayerPool.getHero();
  return {hero->dwLevel, hero->VIPLevel, g_getOpenServerDays()};
}
PerLogin<Conditions> told;

// What is missing until the feature opens, in words; "" if it is open.
std::string missing(const TableRow& row, const Conditions& now = present()) {
  // The first unmet condition is the one named: level, then VIP level, then day.
  if (now.level < row["开启等级|dwOpenLevel"])
    return "将在" + ReincarnationInfo.getShowLv(row["开启等级|dwOpenLevel"]).text + "级开启";
  if (now.vip < row["VIP开启等级"]) return "需要达到VIP" + row["VIP开启等级"];
  if (now.day < row["开服天数"]) return "将在开服第" + row["开服天数"] + "天开启";
  return "";
}

}  // namespace

bool FunctionGate::GetbOpenByFunctionId(FunctionId id) const {
  const RoleRef<HeroRecord> hero = PlayerPool.getHero();
  return hero && isOpenTo(id, hero->dwLevel, hero->VIPLevel);
}
bool FunctionGate::isOpenTo(FunctionId id, int heroLevel, int vip) {
  const TableRow row = mydb_functionopen_tbl[id];
  return row && missing(row, {heroLevel, vip, g_getOpenServerDays()}).empty();
}
int FunctionGate::GetFunctionOpenLevel(FunctionId id) { return mydb_functionopen_tbl[id]["开启等级|dwOpenLevel"]; }
int FunctionGate::GetFunctionOpenDay(FunctionId id) const { return mydb_functionopen_tbl[id]["开服天数"]; }

void FunctionGate::GetMsgByFunctionId(FunctionId id, std::string_view name) const {
  const TableRow row = mydb_functionopen_tbl[id];
  const std::string reason = missing(row);
  // An open feature, or one without a row, has no reason to show and gets the general message.
  if (!row || reason.empty()) return tellNotAvailable();
  PushMsg(std::string(name.empty() ? row["说明|explain"].text() : name) + reason);
}

bool FunctionGate::OpenPanelByFunctionId(FunctionId id, std::optional<int> page, std::optional<int> selection) const {
  if (!GetbOpenByFunctionId(id)) {
    GetMsgByFunctionId(id);
    return false;
  }
  const auto opener = openers().find(id);
  if (opener == openers().end()) {
    tellNotAvailable();
    return false;
  }
  const NodeRef root = opener->second(page, selection);
  PushUI(root);
  return static_cast<bool>(root);
}

FunctionGate::Uses FunctionGate::GetNumsByFunctionID(FunctionId id) const {
  const auto uses = usesToday->find(id);
  return uses == usesToday->end() ? Uses() : uses->second;
}
void FunctionGate::setUses(FunctionId id, Uses uses) { (*usesToday)[id] = uses; }

void FunctionGate::refresh() {
  // told is set before the event, so a listener that calls refresh again doesn't raise it a second
  // time.
  if (const Conditions now = present(); now != *told) {
    *told = now;
    functionsChanged();
  }
}

void FunctionOpener::add(FunctionId id, Open open) {
  // emplace keeps the first opener; a second one for the same id is reported and dropped.
  if (!openers().emplace(id, std::move(open)).second) reportProblem("two openers for function ", id);
}

void tellNotAvailable() { PushMsg("该功能暂未开放"); }
