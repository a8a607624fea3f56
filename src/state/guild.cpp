/*
 * Keeps what is known of the hero's guild in guildDetail and guildMembers, and sends his requests
 * about it. The server's messages fill both and raise guildChanged. Joining, leaving and renaming
 * are noticed by comparing the hero's own data with the last known values whenever heroChanged is
 * raised. The requests at the end change nothing here themselves. Names are converted on the way
 * in and out, so that the rest of the program sees them as shown.
 */
#include "state/guild.h"

#include <algorithm>
#include <utility>

#include "base/messages.h"
#include "base/request_end.h"
#include "base/requests.h"
#include "base/text.h"
#include "engine/change.h"
#include "proto/clan.pb.h"
#include "proto/guild.pb.h"
#include "state/per_sign_in.h"
#include "world/roles.h"

namespace {

// A message may carry only a part of the details, and fields that it leaves out keep their values.
const On<guild::GuildDetail> told{[](const guild::GuildDetail& told) {
  if (told.has_szmastername()) guildDetail->szMasterName = asc2utf(told.szmastername());
  // A repeated field can't tell "empty" from "left out". So the list is replaced if it has names
  // or if the master's name comes along: the master's name without any others means that there are
  // no vice masters.
  if (told.has_szmastername() || told.szsecondmasternames_size()) guildDetail->szSecondMasterNames.clear();
  for (const std::string& name : told.szsecondmasternames()) guildDetail->szSecondMasterNames.push_back(asc2utf(name));
  if (told.has_dwnowexp64()) guildDetail->dwNowExp64 = told.dwnowexp64();
  if (told.has_dwlevel()) guildDetail->dwLevel = told.dwlevel();
  if (told.has_btclanpower()) guildDetail->btClanPower = told.btclanpower();
  if (told.has_contribution()) guildDetail->contribution = told.contribution();
  if (told.has_gathered()) guildDetail->gathered = told.gathered();
  if (told.has_wanted()) guildDetail->wanted = told.wanted();
  if (told.has_room()) guildDetail->room = told.room();
  guildChanged();
}};

// Unlike the details, this replaces the whole list, so members who are missing from the message
// are gone.
const On<guild::Members> members{[](const guild::Members& told) {
  guildMembers->clear();
  for (const auto& member : told.members())
    guildMembers->push_back({asc2utf(member.szname()), member.btclanpower(), member.dwlevel(), member.nfighting(),
                             member.contribution(), member.online(), std::clamp(member.job(), 0, 2), member.sex(),
                             member.npeaklevel(), member.onlyid()});
  guildChanged();
}};

// The hero's guild. When he leaves it, all that is known of it is dropped, above all his rank. PerSignIn, since he may be
// expelled while the connection is lost.
PerSignIn<int> membership;
PerLogin<std::string> guildName;  // a guild can be renamed
const Listening changed = heroChanged.listen([] {
  const std::string& name = PlayerPool.getHero()->szClanName;
  // The old values are exchanged before any event is raised, so a listener that causes another
  // heroChanged finds no difference and nothing is raised twice. Going from guild 5 to 8 raises
  // guildParted, then guildChanged; going from 5 to 0 raises guildParted, then guildLeft.
  const int now = PlayerPool.getHero()->ClanID, before = std::exchange(*membership, now);
  const bool renamed = changeTo(*guildName, name);
  if (before && before != now) guildParted();
  if (now && (renamed || before != now)) return guildChanged();
  if (before == now) return;
  *guildDetail = {.contribution = guildDetail->contribution};  // he keeps his contribution
  // The lists are emptied before guildLeft, so its listeners find the state of a hero without a
  // guild.
  guildMembers->clear();
  guildLeft();
});

}  // namespace

std::string_view getGuildPowerName(int rank) {
  constexpr std::string_view names[] = {"成员", "长老", "副会长", "会长"};
  return names[std::clamp(rank, 0, 3)];
}

Sent askForGuildMembers() {
  // Must be asked before sending, since afterwards this query itself would be on its way.
  const bool isOnItsWay = isAwaited(commandOf<clan::QueryMembers>(Direction::toServer));
  const Sent sent = send(clan::QueryMembers());
  if (isOnItsWay)  // that answer may lack the newest members, so ask again after it
    sent.whenEnded([](bool answered) {
      // Asks once more at most, and not at all if the first query failed. The caller's Sent stands
      // for the first query.
      if (answered) send(clan::QueryMembers());
    });
  return sent;
}

void appointGuildMember(const std::string& name, guildPower::Rank rank) {
  guild::Appoint request;
  request.set_szname(utf2asc(name));
  request.set_btclanpower(rank);
  send(request);
}
void expelGuildMember(const std::string& name) {
  guild::Expel request;
  request.set_szname(utf2asc(name));
  send(request);
}
Sent leaveGuild() { return send(guild::Leave()); }
Sent dissolveGuild() { return send(guild::Dissolve()); }
void donateToGuild(std::int64_t gold) {
  guild::Donate request;
  request.set_gold(gold);
  send(request);
}

bool GuildDetail::isLedBy(const std::string& fullname) const {
  return fullname == szMasterName || std::ranges::count(szSecondMasterNames, fullname) > 0;
}
