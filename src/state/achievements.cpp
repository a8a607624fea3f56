/*
 * Keeps the achievements the server has told of and answers whether a row is met or claimed.
 * Claims, and conditions that aren't counts, rest on achievementBit(), which turns a row's place
 * among its kind into a mask bit.
 */
#include "state/achievements.h"

#include <algorithm>

#include "base/messages.h"
#include "proto/achievements.pb.h"
#include "world/fame_icon.h"

namespace {

const TableIndex chengjiu_tbl_index{mydb_chengjiu_tbl, {"类型"}};

void showFame(int level) {
  achievements->accomplishmentlevel = level;
  *bearsFameIcon = achievements->showsIcon();
}

const OnRecord<fame::Achievements> told{[](const fame::Achievements& told) {
  // Kinds missing from the message keep their old values.
  for (const auto& kind : told.kinds()) achievements->achievementInfo[kind.kind()] = {kind.num(), kind.finishbit()};
  if (told.has_accomplishmentlevel()) showFame(told.accomplishmentlevel());
  achievementsChanged();
}};

}  // namespace

std::uint32_t achievementBit(const TableRow& row) {
  // The first row gets the value 2 and the fifth 32. From the 32nd on the result is 0, so such a
  // row can't count as claimed.
  const auto& rows = chengjiu_tbl_index.all(int(row["类型"]));
  const auto place = std::ranges::find(rows, row.key(), &TableRow::key) - rows.begin() + 1;
  return place < 32 ? 1u << place : 0;
}

bool isConditionKind(int kind) { return kind == 15 || kind == 38 || kind == 42 || kind == 60; }

std::uint32_t Achievements::count(int kind) const {
  const auto known = achievementInfo.find(kind);
  return known == achievementInfo.end() ? 0 : known->second.num;
}

bool Achievements::isMet(const TableRow& row) const {
  const int kind = row["类型"];
  // A condition kind reads the number as a mask, any other compares it with the required value.
  return isConditionKind(kind) ? (count(kind) & achievementBit(row)) != 0 : count(kind) >= row["需求值"];
}

bool Achievements::isClaimed(const TableRow& row) const {
  const auto known = achievementInfo.find(row["类型"]);
  return known != achievementInfo.end() && known->second.finishbit & achievementBit(row);
}

void send_msg_3_110() { send(fame::QueryAchievements()); }
Sent send_msg_3_111(int kind, int subType) {
  fame::ClaimAchievement claim;
  claim.set_kind(kind);
  claim.set_subtype(subType);
  return send(claim);
}
void send_msg_3_112() {
  send(fame::SwitchAchievementIcon());
  // Flipping the lowest bit turns 3 into 2, which hides the icon, and 2 into 3, which shows it.
  showFame(achievements->accomplishmentlevel ^ 1);  // shown at once; the server's answer may correct it
  achievementsChanged();
}
