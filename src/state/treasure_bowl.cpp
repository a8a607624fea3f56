/*
 * Holds what the server last told about the treasure bowl and works out from it, with the table's
 * rows and the hero's means, what can be activated or claimed. Each message replaces the whole
 * state before the events go out. The requests change nothing here, so a claimed day counts as
 * waiting until the server tells otherwise.
 */
#include "state/treasure_bowl.h"

#include <algorithm>

#include "base/messages.h"
#include "base/server_clock.h"
#include "engine/from_files.h"
#include "proto/activities.pb.h"
#include "state/activities.h"
#include "state/activity_types.h"
#include "state/amounts.h"
#include "world/roles.h"

namespace {

const On<activities::TreasureBowl> told{[](const activities::TreasureBowl& bowl) {
  *CornucopiaInfo = {
      .actbegintime = momentTold(bowl.actbegintime()), .curgoldjade = bowl.curgoldjade(), .totalgoldjade = bowl.totalgoldjade()};
  for (const auto& option : bowl.awardinfos()) CornucopiaInfo->awardInfos.push_back({option.acttype(), option.awrardgot()});
  treasureBowlChanged();
  activitiesChanged();
}};

using Options = std::map<int, std::vector<TableRow>>;
Options readDays() {
  Options options;
  for (const TableRow row : mydb_jubaopen_tbl) options[row["类型"]].push_back(row);
  // canActivate() reads an option's condition and cost from its first row, so the lowest day has
  // to come first.
  for (auto& [option, days] : options) std::ranges::stable_sort(days, {}, [](const TableRow& row) { return int(row["天数"]); });
  return options;
}

const ActivityDot dot{PageType::treasureBowl, [] {
                        // Stops at the first number without rows, so options must be numbered from
                        // 1 without gaps.
                        for (int option = 1; !bowlDays(option).empty(); ++option)
                          if (CornucopiaInfo->waits(option)) return true;
                        return false;
                      }};

}  // namespace

const std::vector<TableRow>& bowlDays(int option) {
  static FromFiles options(readDays);
  static const std::vector<TableRow> none;
  const auto found = options->find(option);
  return found == options->end() ? none : found->second;
}

bool TreasureBowl::had(int option, int day) const {
  const auto known = std::ranges::find(awardInfos, option, &Option::acttype);
  // With 6, binary 110, days 1 and 2 are claimed. The limit of 32 keeps the shift within the width
  // of the mask.
  return known != awardInfos.end() && day < 32 && known->awrardgot >> day & 1;
}

std::int64_t TreasureBowl::dayOfIt() const {
  constexpr std::int64_t seconds = 24 * 60 * 60;
  // Rounds up to whole days: 1 second and 86400 seconds after the beginning both give 1, 86401
  // gives 2.
  return (server.time() - actbegintime + seconds - 1) / seconds;
}

// Earlier days stay claimable, since a day only has to be reached.
bool TreasureBowl::waits(int option, int day) const { return activated(option) && !had(option, day) && day <= dayOfIt(); }

bool TreasureBowl::waits(int option) const {
  if (!activated(option)) return canActivate(option);
  for (int day = 1; day <= std::ssize(bowlDays(option)); ++day)
    if (waits(option, day)) return true;
  return false;
}

bool TreasureBowl::canActivate(int option) const {
  const std::vector<TableRow>& rows = bowlDays(option);
  if (rows.empty()) return false;
  const TableRow& row = rows[0];
  const RoleRef<HeroRecord> hero = PlayerPool.getHero();
  return admits(row, hero->VIPLevel, hero->monthcardleftdays > 0, hero->gotevercard) && hero->dwZhuGold >= row["激活消耗元宝"] &&
         curgoldjade >= row["激活消耗金玉"];
}
bool admits(const TableRow& first, int vip, bool hasMonthCard, bool hasLifetimeCard) {
  // The first condition that is set decides alone; a row with neither asks for the lifetime card.
  return first["需求vip"] ? vip >= first["需求vip"] : first["需求月卡"] ? hasMonthCard : hasLifetimeCard;
}

void send_msg_28_133(int option) {
  activities::ActivateBowl activation;
  activation.set_acttype(option);
  send(activation);
}
void send_msg_28_135(int option, int day) {
  activities::BowlClaim claim;
  claim.set_acttype(option);
  claim.set_day(day);
  send(claim);
}
