/*
 * Keeps the state of the guild's bosses as the server tells it, finds their rows in the table, and
 * sends the requests about them. The table decides which groups exist; the messages only fill in
 * their level, satiety and calls.
 */
#include "state/guild_bosses.h"

#include <algorithm>
#include <set>

#include "base/messages.h"
#include "base/server_clock.h"
#include "base/text.h"
#include "engine/log.h"
#include "proto/guild.pb.h"
#include "state/bosses.h"
#include "state/known_rows.h"

namespace {

const TableIndex clanboss_tbl_index{mydb_clanboss_tbl, {"开服天数", "组ID", "等级"}};

const OnRecord<guild::GuildBossDataRecord> told{[](const guild::GuildBossDataRecord& told) {
  // Groups that the message leaves out get the defaults, level 1 and no satiety. try_emplace
  // doesn't touch those that are known already.
  for (const TableRow row : mydb_clanboss_tbl) GuildBossInfo->groups.try_emplace(row["组ID"]);
  for (const auto& group : told.infos()) {
    const auto known = GuildBossInfo->groups.find(group.teamid());
    if (known == GuildBossInfo->groups.end()) reportProblem("no such group of guild bosses: ", group.teamid());
    else known->second = {std::clamp(group.lev(), 1, GuildBoss::topLevel), std::max(group.feed(), 0), group.calltime()};
  }
  guildBossesChanged();
}};

const On<guild::BossOpens> opens{[](const guild::BossOpens& told) {
  GuildBossInfo->openedBy = std::max(told.clan(), 0);
  guildBossesChanged();
}};

const On<guild::GuildBossMapRecord> onMap{[](const guild::GuildBossMapRecord& told) {
  if (told.bossid()) knowsRow(mydb_boss_tbl, "boss", told.bossid());
  // The time left is turned into a moment of run time, so it needs no counting down here.
  GuildBossInfo->here = {asc2utf(told.clanname()), told.bossid(), runTime() + told.lefttime()};
  guildBossHereChanged();
}};

}  // namespace

// The table leaves days out. On these, the bosses of the last day before that count.
TableRow getClanBossKeyByTemaidAndLev(int group, int level) {
  std::set<int> days;
  for (const TableRow row : mydb_clanboss_tbl) days.insert(row["开服天数"]);
  // upper_bound finds the first later day, and one step back gives the last day that has begun.
  // With rows for days 1, 4 and 8, day 5 finds 8 and steps back to 4; day 9 finds the end and
  // steps back to 8. Before the first day there is no step back, so the first day's rows count.
  auto day = days.upper_bound(g_getOpenServerDays());
  if (day != days.begin()) --day;
  // Still at the end only if the table has no rows.
  return day == days.end() ? TableRow() : clanboss_tbl_index(*day, group, level);
}

void Send_Msg_29_26() { send(guild::QueryBosses()); }
void Send_Msg_29_28(int group, bool ingots) {
  guild::FeedBoss feed;
  feed.set_teamid(group);
  feed.set_ingots(ingots);
  send(feed);
}
void Send_Msg_29_32(int group, bool useItem) {
  guild::CallGuildBoss call;
  call.set_teamid(group);
  call.set_useitem(useItem);
  send(call);
}
void Send_Msg_29_36() { send(guild::EnterBossMap()); }
