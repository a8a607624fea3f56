/*
 * Keeps what the server tells of other guilds: pages of the full list, the foes, the wars left and
 * the present war. Each has its own message, and diplomacyChanged follows every update. A guild
 * can be both on a page and among the foes, so news of a relation has to reach both copies.
 * Leaving the guild empties the whole record.
 */
#include "state/diplomacy.h"

#include <algorithm>

#include "base/messages.h"
#include "base/text.h"
#include "proto/clan.pb.h"
#include "state/guild.h"

namespace {

// States outside the enum go to its nearest end: -1 becomes NORMAL, and 5 becomes FIGHT.
GuildRelation relationOf(int state) { return static_cast<GuildRelation>(std::clamp(state, 0, 2)); }

std::vector<ClanDiplomacyEntry> readGuilds(const google::protobuf::RepeatedPtrField<clan::Guild>& told) {
  std::vector<ClanDiplomacyEntry> guilds;
  for (const clan::Guild& guild : told)
    guilds.push_back({guild.nclanid(), asc2utf(guild.sclanname()), guild.nlev(), guild.nmember(), guild.ntotalmember(),
                      relationOf(guild.nstatus()), guild.dwtime(), guild.dwnextwartime()});
  return guilds;
}

GuildWar::Side readSide(const clan::War::Side& side) {
  return {asc2utf(side.sclanname()), asc2utf(side.sclanmaster()),
          side.dwcombat(),           side.nmember(),
          side.ntotalmember(),       side.dwkill()};
}

const On<clan::Guilds> page{[](const clan::Guilds& told) {
  constexpr int mostGuilds = 10'000;  // the list has a row for each of them
  ClanDiplomacyInfo->total = std::clamp(told.total(), 0, mostGuilds);
  // Only this page is replaced; pages that were received before stay.
  ClanDiplomacyInfo->pages[told.page()] = readGuilds(told.guilds());
  diplomacyChanged();
}};
const On<clan::Foes> foes{[](const clan::Foes& told) {
  ClanDiplomacyInfo->areFoesKnown = true;
  ClanDiplomacyInfo->info = readGuilds(told.guilds());
  // The list of foes decides for the pages, too. A guild found in it takes over the whole entry,
  // and one that is missing becomes NORMAL, even if its page said otherwise.
  for (auto& [number, guilds] : ClanDiplomacyInfo->pages)
    for (ClanDiplomacyEntry& guild : guilds) {
      const auto foe = std::ranges::find(ClanDiplomacyInfo->info, guild.nClanID, &ClanDiplomacyEntry::nClanID);
      if (foe != ClanDiplomacyInfo->info.end()) guild = *foe;
      else guild.nStatus = GuildRelation::NORMAL;
    }
  diplomacyChanged();
}};
const On<clan::WarsLeft> left{[](const clan::WarsLeft& told) {
  ClanDiplomacyInfo->warsLeft = told.count();
  diplomacyChanged();
}};
const On<clan::War> war{[](const clan::War& told) {
  // The answer is stored even if its time is 0, so a value in `war` means that the server has
  // answered, not that there is a war.
  ClanDiplomacyInfo->war = {told.dwtime(), readSide(told.my()), readSide(told.other())};
  diplomacyChanged();
}};

const On<clan::Relation> relation{[](const clan::Relation& told) {
  // An error means that the relation didn't change, so both lists stay as they are.
  if (told.err()) return;
  const auto renew = [&](std::vector<ClanDiplomacyEntry>& guilds) {
    for (ClanDiplomacyEntry& guild : guilds) {
      if (guild.nClanID != told.clanid()) continue;
      guild.nStatus = relationOf(told.type());
      guild.dwTime = told.ntimes();
    }
  };
  for (auto& [number, guilds] : ClanDiplomacyInfo->pages) renew(guilds);
  // A guild that becomes NORMAL keeps its entry here until the next list of foes, so readers must
  // look at nStatus and not only at membership.
  renew(ClanDiplomacyInfo->info);
  // This guild is a new foe, which may have declared war: ask for its record.
  if (told.type() && !std::ranges::count(ClanDiplomacyInfo->info, told.clanid(), &ClanDiplomacyEntry::nClanID)) send_msg_6_102();
  diplomacyChanged();
}};

const Listening leaves = guildLeft.listen([] {
  *ClanDiplomacyInfo = {};
  diplomacyChanged();
});

}  // namespace

// Looks only at `info`, so the answer is false while no foes are known.
bool Diplomacy::isAtWar() const { return std::ranges::count(info, GuildRelation::FIGHT, &ClanDiplomacyEntry::nStatus) > 0; }

void send_msg_6_98(int page) {
  clan::QueryGuilds query;
  query.set_page(page);
  send(query);
}
void send_msg_6_102() { send(clan::QueryFoes()); }
void send_msg_6_97() {
  // Drops the old answer first, so that it can't be taken for the new one while the question is
  // under way.
  ClanDiplomacyInfo->war.reset();
  send(clan::QueryWar());
}
void send_msg_6_94(int guildId, GuildRelation relation) {
  clan::SetRelation change;
  change.set_nclanid(guildId);
  change.set_state(static_cast<int>(relation));
  send(change);
}
