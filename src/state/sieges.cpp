/*
 * Turns the server's messages about sieges into records that last between messages, and raises an
 * event so that listeners read them again. The royal city, the siege situation and its killers are
 * replaced as a whole by each message, whereas the night siege and the mine war are updated piece
 * by piece. The functions at the end send requests or judge the current map, and leave the records
 * alone.
 */
#include "state/sieges.h"

#include "base/messages.h"
#include "base/screen_stack.h"
#include "base/text.h"
#include "proto/fight.pb.h"
#include "proto/sieges.pb.h"
#include "state/amounts.h"
#include "world/map.h"

namespace {

const On<sieges::RoyalCity> city{[](const sieges::RoyalCity& told) {
  RoyalCityRecord& now = royalCity->emplace();
  now.ClanName = asc2utf(told.clanname());
  now.OwnTime = amountTold(told.owntime());
  now.NextOpenTime = told.nextopentime();
  now.first = told.first() == 1;
  // 1 means paid and 0 means waiting. With any other value both flags are false, so neither can be
  // derived from the other.
  now.paid = told.canrecive() == 1;
  now.salaryWaits = told.canrecive() == 0;
  const auto read = [](const sieges::RoyalCity::Holder& holder) -> std::optional<RoyalCityRecord::Holder> {
    if (holder.name().empty()) return {};
    return {{asc2utf(holder.name()), holder.sex(), holder.job()}};
  };
  // Seat 0 comes from the third group, seat 1 from the second, and seats 2 to 5 from the first, of
  // which at most four holders are read. A holder without a name leaves the seat empty.
  now.seats[0] = read(told.client_infos_3());
  now.seats[1] = read(told.client_infos_2());
  for (int i = 0; i < std::min(told.client_infos_1_size(), 4); ++i) now.seats[i + 2] = read(told.client_infos_1(i));
  royalCityChanged();
}};
const On<sieges::SalaryPaid> salary{[](const sieges::SalaryPaid& told) {
  constexpr int failed = 750003;
  if (told.err()) return PushMsg(failed);
  // The payment may be told before any record of the city has come; then there is nothing to mark.
  if (!*royalCity) return;
  (*royalCity)->paid = true;
  (*royalCity)->salaryWaits = false;
  royalCityChanged();
}};

const On<sieges::SiegeSituation> situation{[](const sieges::SiegeSituation& told) {
  *siege = {asc2utf(told.clanname()), told.guardnum(), double(told.owntime()), double(told.wintime()), double(told.endtime()),
            double(told.staytime()),  runTime()};
  siegeChanged();
}};
// The assignment also empties the list of killers, without which each message would add its
// entries to the old ones.
const On<sieges::SiegeKills> kills{[](const sieges::SiegeKills& told) {
  *siegeKillers = {{}, told.myrank(), told.mykill()};
  for (const auto& killer : told.infos()) siegeKillers->infos.push_back({asc2utf(killer.name()), killer.killnum()});
  siegeChanged();
}};

std::vector<Scorer> readScorers(const auto& told) {
  std::vector<Scorer> scorers;
  for (const auto& scorer : told) scorers.push_back({asc2utf(scorer.szname()), scorer.point()});
  return scorers;
}

const On<sieges::NightGathering> gathering{[](const sieges::NightGathering& told) {
  nightSiege->inside = nightSiege->gathers = true;
  // A remaining time is stored as a moment of the run time: 30 told at 100 gives 130. Without a
  // new time, the earlier moment stays valid.
  if (told.has_time()) nightSiege->beginsAt = runTime() + countOf(told.time());
  if (told.has_players()) nightSiege->players = told.players();
  nightSiegeChanged();
}};
const On<sieges::NightSiege> night{[](const sieges::NightSiege& told) {
  nightSiege->inside = true;
  nightSiege->gathers = false;
  // A message without scorers leaves the earlier ranking in place.
  if (told.infos_size()) nightSiege->infos = readScorers(told.infos());
  if (told.has_lefttime()) nightSiege->endsAt = runTime() + countOf(told.lefttime());
  if (told.has_mypoint()) nightSiege->mypoint = countOf(told.mypoint());
  nightSiegeChanged();
}};
const On<sieges::KillStreak> streak{[](const sieges::KillStreak& told) { killStreak(asc2utf(told.szname()), told.kills()); }};

const On<sieges::MineWar> mine{[](const sieges::MineWar& told) {
  mineWar->inside = true;
  if (told.has_lefttime()) mineWar->endsAt = runTime() + countOf(told.lefttime());
  // Each message carries one ranking, of players for type 0 and of guilds otherwise; the other one
  // keeps its values.
  MineWar::Ranking& ranking = told.type() == 0 ? mineWar->players : mineWar->guilds;
  if (told.has_mypoint()) ranking.mypoint = countOf(told.mypoint());
  if (told.infos_size()) ranking.infos = readScorers(told.infos());
  mineWarChanged();
}};

}  // namespace

Sent askForRoyalCity() {
  fight::SiegeRequest request;
  request.set_szname("");
  return send(request);
}
// Covers the maps between servers through isBetweenServers(), so a further mark of that kind
// belongs there alone.
bool isWhereSiegesAre() {
  const int mark = Map_GetNowMapData().nSpecialMark;
  return mark == MapMark::royalCity || mark == MapMark::palace || isBetweenServers();
}
bool isBetweenServers() {
  const int mark = Map_GetNowMapData().nSpecialMark;
  return mark == MapMark::cityBetweenServers || mark == MapMark::palaceBetweenServers;
}
// Doesn't mark the salary as paid: that happens when SalaryPaid arrives without an error.
void claimSiegeSalary() {
  sieges::ClaimSalary claim;
  claim.set_szname("");
  send(claim);
}
void send_msg_7_25(int type) {
  sieges::LeaveSiege leave;
  leave.set_type(type);
  send(leave);
}
