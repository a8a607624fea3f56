/*
 * Keeps what the server tells about the contests and sends the player's requests. Handlers turn
 * each message into shared records, such as ThreeVersusInfo, OneVOneInfo and ArenaInfo, and then
 * mostly announce the change to the screens. The sending functions run the other way and leave the
 * result to the answer, so a search is recorded only once the server has accepted it. The arena of
 * the home server has a record of its own, and there a purchase can lead on to a challenge that
 * was saved before.
 */
#include "state/contests.h"

#include <algorithm>
#include <cmath>

#include "base/globals.h"
#include "base/messages.h"
#include "base/screen_stack.h"
#include "base/server_clock.h"
#include "base/text.h"
#include "proto/contests.pb.h"
#include "state/amounts.h"
#include "state/timed_events.h"
#include "world/map.h"
#include "world/roles.h"
#include "world/world.h"

namespace {

const Table mydb_jinjichang_tbl{"jinjichang"};

// Shows the reason of a refusal, a row of the system-message table. Returns whether the request was accepted.
bool accepted(int feature, int err) {
  // Feature 217 with error 5 shows row 217005. The clamp keeps an unexpected code within the
  // thousand rows of its feature.
  if (err) PushMsg(feature * 1000 + std::clamp(err, 0, 999));
  return err == 0;
}

// Begins or ends a search, as the server has told. Each arena has its own search.
void searchTold(MatchType type, bool seeks) {
  auto& searches = ThreeVersusInfo->searches;
  // The two kinds of search for three players exclude each other, so news of one drops the other.
  // A solo search leaves both alone.
  if (type != soloMatch) searches.erase(type == teamMatch ? threesMatch : teamMatch);
  if (!seeks) return endSearch(type);
  // A search that is told again keeps its first start time, as try_emplace() doesn't replace an
  // entry.
  searches.try_emplace(type, runTime());
  contestsChanged();
}

// A server may know more rows than the client's table. Those above it count as the highest one.
int row(int told) { return std::clamp(told, 1, std::max(static_cast<int>(mydb_kuafujingji_tbl.size()), 1)); }

// Replaces the whole record, so nothing from an earlier message remains. Row numbers go through
// row(): with a table of 20 rows, 0 becomes 1 and 25 becomes 20. Only nLastIndex can stay 0.
const OnRecord<contests::Standing> standing{[](const contests::Standing& told) {
  *OneVOneInfo = {.nIndex = row(told.nindex()),
                  .nRank = countOf(told.nrank()),
                  .lastRank = told.has_lastrank() ? std::optional(countOf(told.lastrank())) : std::nullopt,
                  .nTopIndex = row(told.ntopindex()),
                  .nLastIndex = told.nlastindex() ? row(told.nlastindex()) : 0,
                  .bPrize = told.bprize(),
                  .nTimes = countOf(told.ntimes()),
                  .nBuyTimes = countOf(told.nbuytimes()),
                  .nVictory = std::clamp(told.nvictory(), 0, 99),
                  .bDayWin = told.bdaywin(),
                  .nMultiCount = told.nmulticount()};
  contestsChanged();
}};

const On<contests::stSoloMatch> solo{[](const contests::stSoloMatch& told) {
  if (accepted(217, told.err())) searchTold(soloMatch, !told.bcancel());
}};
// Type 1 means that a search runs, as in seek(); other values end it. Only this answer tells
// whether the hero searches with his team, since the request doesn't say so.
const On<contests::ThreeVersusMatch> threes{[](const contests::ThreeVersusMatch& told) {
  if (accepted(227, told.err())) searchTold(told.team() ? teamMatch : threesMatch, told.type() == 1);
}};

const On<contests::SeasonRanking> ranking{[](const contests::SeasonRanking& told) {
  std::vector<RankedFighter> fighters;
  for (const auto& player : told.info())
    fighters.push_back({asc2utf(player.name()), player.job(), player.vertimes(), row(player.index())});
  seasonRankingTold(fighters);
}};

const On<contests::ThreeVersusTeam> team{[](const contests::ThreeVersusTeam& told) {
  // The message holds the full lists, so whoever has left is simply not repeated.
  ThreeVersusInfo->members.clear();
  for (const auto& member : told.members())
    ThreeVersusInfo->members.push_back({asc2utf(member.name()), member.job(), member.sex(), member.power(), row(member.index())});
  ThreeVersusInfo->requests.clear();
  for (const std::string& name : told.requests()) ThreeVersusInfo->requests.push_back(asc2utf(name));
  // A hero who has left his team no longer searches with it.
  if (!ThreeVersusInfo->isInTeam()) ThreeVersusInfo->searches.erase(teamMatch);
  contestsChanged();
  // Each wish to create or join a team opens the view once, since exchange() clears it. A message
  // without `show` doesn't reach exchange() and leaves the wish for a later one.
  if (told.show() && std::exchange(ThreeVersusInfo->isWanted, false)) threeVersusTeamTold();
}};
const On<contests::ThreeVersusInvitation> invited{[](const contests::ThreeVersusInvitation& told) {
  auto& waiting = ThreeVersusInfo->allInviteTeams;
  if (std::ranges::count(waiting, told.teamid(), &ThreeVersusRecord::Invitation::teamid)) return;  // told again
  waiting.push_back({asc2utf(told.leadername()), told.teamid()});
  contestsChanged();
}};

const On<contests::MatchFound> found{[](const auto&) {
  // A match ends the searches of all arenas, whichever of them found it. They are cleared before
  // matchFound(), so what it starts sees none running.
  ThreeVersusInfo->searches.clear();
  contestsChanged();
  matchFound();
}};
// The hero's standing when the present bout began. At its end, the new standing may have been told already, or not yet.
PerLogin<OneVOneRecord> before;
const On<contests::Bout> boutTold{[](const contests::Bout& told) {
  // Saved only at the first message of a bout. A later one may arrive after the standing has
  // changed and would spoil the comparison at the end.
  if (!*presentBout) *before = *OneVOneInfo;
  // An end time that is already known isn't overwritten by a message without one.
  if (!*presentBout || told.endtime()) *presentBout = static_cast<double>(told.endtime());
  boutChanged();
}};
const On<contests::BoutOver> over{[](const contests::BoutOver& told) {
  // If the beginning of the bout wasn't told, the present record has to serve as the starting
  // point.
  const OneVOneRecord& began = *presentBout ? *before : *OneVOneInfo;
  // An equal rank is taken to mean that the new standing is still to come, so the old rank is
  // noted here. If the rank has changed, the `standing` handler has already set lastRank.
  if (*presentBout && OneVOneInfo->nRank == began.nRank) OneVOneInfo->lastRank = began.nRank;  // the new points come later
  boutOver({told.bsuc(), {told.ntyp().begin(), told.ntyp().end()}, row(told.oldindex()), told.bisrobot(), began.nMultiCount > 0});
}};

const On<contests::Canyon> canyon{[](const contests::Canyon& told) {
  ThreeVersusInfo->runes.clear();
  for (const auto& rune : told.runes()) ThreeVersusInfo->runes.push_back({rune.x(), rune.y()});
  ThreeVersusInfo->process = told.process();
  contestsChanged();
}};
// On other maps the canyon's runes and progress no longer apply, so takeRune() finds nothing
// there.
const Listening leftCanyon = mapChanged.listen([] {
  if (Map_GetNowMapData().nSpecialMark == MapMark::canyon) return;  // the canyon may have been told before its map
  ThreeVersusInfo->runes.clear();
  ThreeVersusInfo->process.clear();
});

const On<contests::Season> season{[](const contests::Season& told) {
  *Info_3v3 = {};
  // Fields that the message leaves out keep the defaults of the fresh record, not the values of an
  // earlier season.
  if (told.has_nracetype()) Info_3v3->nRaceType = told.nracetype();
  Info_3v3->bInPlayer = told.binplayer();
  if (told.has_sleaderaccount()) Info_3v3->CurMyCropsInfo = {told.sleaderaccount()};
  if (told.has_nindex()) Info_3v3->nIndex = told.nindex();
}};
const On<contests::SeasonMatchLeft> matchLeft{[](const auto&) { seasonMatchLeft(); }};

// --- The arena of the home server

struct Pending {
  int rank = 0;
  std::string name;
};
// The rival to challenge once another attempt has been bought. SaveChallengeData() sets him, and
// the answer to the purchase takes him out.
PerLogin<std::optional<Pending>> pending;

const On<contests::Arena> arena{[](const contests::Arena& told) {
  ArenaInfo->rank = told.rank();
  ArenaInfo->leftTime = told.lefttime();
  ArenaInfo->rivals.clear();
  for (const auto& rival : told.rivals())
    ArenaInfo->rivals.push_back({rival.nowrank(), asc2utf(rival.name()), rival.fightscore(), rival.sex(), rival.job()});
  arenaChanged();
}};
const On<contests::Challenged> fought{[](const contests::Challenged& told) {
  if (accepted(753, told.err())) challenged(told.won(), told.rank(), asc2utf(told.name()));
  arenaChanged();
}};
const On<contests::ChallengeBought> bought{[](const contests::ChallengeBought& told) {
  // Taken out even if the purchase is refused; otherwise a later purchase would start a challenge
  // that the player no longer expects. accepted() is asked first below, so that a refusal is shown
  // without a saved rival too.
  const std::optional<Pending> next = std::exchange(*pending, std::nullopt);
  if (accepted(755, told.err()) && next) sendMsg_7_53(next->rank, next->name);
}};

}  // namespace

// The leader is the first in the server's list, so the order of `members` must be kept.
bool ThreeVersusRecord::isleader() const { return isInTeam() && members.front().name == PlayerPool.getHero()->fullname; }

// If several searches run, the one that began last counts: solo since 100 and team since 160 give
// teamMatch.
MatchType ThreeVersusRecord::currMatchType() const {
  const auto latest = std::ranges::max_element(searches, {}, [](const auto& search) { return search.second; });
  return latest == searches.end() ? notMatching : latest->first;
}

int daysUntilContests() {
  constexpr double early = 30, day = 24 * 60 * 60;
  // Counts spans of 24 hours from the opening, each beginning 30 seconds early. Half a day after
  // the opening, ceil() gives day 1. With three days without contests, the result is 3 + 1 - 1 = 3
  // on that day and 0 from the fourth day on.
  const int today = static_cast<int>(std::ceil((server.clock() + early - static_cast<double>(server.opened)) / day));
  return std::max(static_cast<int>(globalValue(Global::serverDaysWithoutContests)) + 1 - today, 0);
}
bool contestTakesPlaceToday(int kind) {
  return daysUntilContests() == 0 && EventCalendar::takesPlaceToday(mydb_huodong_tbl[kind]);
}
bool contestIsOpen(int kind) { return daysUntilContests() == 0 && EventCalendar::activityIsActive(mydb_huodong_tbl[kind]); }

static void seek(MatchType type, bool wanted) {
  // Index 0 holds the wish for solo matches, index 1 the one shared by both kinds for three
  // players.
  const bool robots = opponentsWanted->robots[type == soloMatch ? 0 : 1];
  if (type == soloMatch) {
    contests::stSoloMatch match;
    if (wanted) match.set_bmatchrobot(robots);
    else match.set_bcancel(true);
    return void(send(match));
  }
  contests::ThreeVersusMatch match;
  match.set_type(wanted ? 1 : 2);
  if (wanted) match.set_bmatchrobot(robots);
  send(match);
}
void seekOpponents(MatchType type) { seek(type, true); }
void stopSeeking(MatchType type) { seek(type, false); }
void endSearch(MatchType type) {
  ThreeVersusInfo->searches.erase(type);
  contestsChanged();
}

Sent send_msg_2_223(TeamOperation operation, int teamId, std::string_view name) {
  contests::ThreeVersusTeamRequest request;
  request.set_operation(operation);
  // A team of 0 and an empty name mean that none was given, and stay out of the message.
  if (teamId) request.set_teamid(teamId);
  if (!name.empty()) request.set_name(utf2asc(name));
  // Noted before sending, since the handler for the team opens the view only if this is set.
  if (operation == TVOT_CEATE || operation == TVOT_JOIN) ThreeVersusInfo->isWanted = true;
  return send(request);
}

void askForSeasonRanking() { send(contests::QuerySeasonRanking()); }
void claimSeasonReward() { send(contests::ClaimSeasonReward()); }
void buyAttempts(int count) {
  contests::stBuySoloTimes buy;
  buy.set_ntimes(count);
  send(buy);
}

void takeRune(MapCell cell) {
  const auto& runes = ThreeVersusInfo->runes;
  const auto rune = std::ranges::find(runes, cell);
  if (rune == runes.end()) return;
  contests::TakeRune take;
  // The server gets the rune's position in the list it sent, not its cell, so `runes` has to keep
  // that order.
  take.set_index(static_cast<int>(rune - runes.begin()));
  send(take);
}

// Each row is a range of ranks.
TableRow ArenaRecord::getTableIndex(int rank) {
  // Both limits belong to the range: a row from 11 to 20 holds ranks 11 and 20. A rank outside all
  // ranges gives an empty row.
  for (const TableRow row : mydb_jinjichang_tbl)
    if (rank >= row["排名下限"] && rank <= row["排名上限"]) return row;
  return {};
}

void askForArena(bool otherRivals) {
  contests::QueryArena query;
  if (otherRivals) query.set_others(true);
  send(query);
}
Sent sendMsg_7_53(int rank, std::string_view name) {
  contests::Challenge challenge;
  challenge.set_rank(rank);
  challenge.set_name(utf2asc(name));
  return send(challenge);
}
// To be called before sendMsg_7_55(), whose answer uses up the saved rival. A second call replaces
// the first one's rival.
void SaveChallengeData(int rank, std::string name) { pending->emplace(Pending{rank, std::move(name)}); }
void sendMsg_7_55() { send(contests::BuyChallenge()); }
