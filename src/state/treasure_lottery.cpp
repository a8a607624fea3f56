/*
 * Keeps the lottery's rounds and bets from two sources: messages of the game server, and answers
 * of the statistics service over HTTP. Both store a bet count with the time it was told, and
 * betsOn() compares that time with the round's opening to drop counts of an earlier round. When
 * the known bets fill a round, it is closed here at once, without waiting for the server's next
 * status.
 */
#include "state/treasure_lottery.h"

#include "base/messages.h"
#include "base/record.h"
#include "base/server_clock.h"
#include "base/settings.h"
#include "base/text.h"
#include "engine/http.h"
#include "proto/lottery.pb.h"
#include "state/amounts.h"

namespace {

// Closes a round with all its bets until the server tells when the next one opens. It needs a moment to draw the winner.
bool closeIfFull(int treasure, TreasureLottery::Round& round) {
  constexpr int drawing = 5 * 60;
  const int wanted = mydb_wontreasure_tbl[treasure]["最大次数"];
  // Zero wanted bets means that the count never closes the round. A round that opens in the future
  // is closed already, and its waiting time must not be extended.
  if (!wanted || round.dwTime > server.time() || treasureLottery->betsOn(treasure) < wanted) return false;
  round.dwTime = server.time() + drawing;
  return true;
}

const OnRecord<lottery::LotteryStatus> statusTold{[](const auto& told, const auto& news) {
  // The chips left are the total less those used. Points and rounds change only where the news
  // carries them.
  treasureLottery->chips = countOf(told.ntotaltimes()) - countOf(told.nnowtimes());
  if (news.has_njf()) treasureLottery->points = news.njf();
  for (const auto& round : news.info())
    if (round.has_nindex())
      treasureLottery->rounds[round.nindex()] = {countOf(round.ntimes()), round.dwtime(), asc2utf(round.name())};
  // Bets may have been told before their round was, so all rounds are checked again.
  for (auto& [treasure, round] : treasureLottery->rounds) closeIfFull(treasure, round);
  treasureLotteryChanged();
}};

const On<lottery::LotteryPoints> pointsTold{[](const lottery::LotteryPoints& told) {
  treasureLottery->points = told.njf();
  treasureLotteryChanged();
}};

const On<lottery::BetTaken> betTaken{[](const lottery::BetTaken& taken) {
  const int treasure = taken.nindex();
  // Adds to betsOn() rather than to the stored count, so that bets of a finished round don't carry
  // over: after 50 old bets, 3 new ones give 3.
  const int bets = countOf(treasureLottery->betsOn(treasure) + countOf(taken.ncount()));
  // Must be stored before closeIfFull(), which counts the bets through betsOn().
  treasureLottery->bets[treasure] = {bets, server.time()};
  const auto round = treasureLottery->rounds.find(treasure);
  if (round != treasureLottery->rounds.end() && closeIfFull(treasure, round->second)) {  // these bets were its last
    // The round counts as drawn from now on, and its former winner is cleared until a status names
    // the new one.
    ++round->second.nTimes;
    round->second.winner.clear();
  }
  treasureLotteryChanged();
}};

const On<lottery::Bets> betsTold{[](const lottery::Bets& told) {
  treasureLottery->ownBets.clear();
  for (const auto& bet : told.records())
    if (bet.has_dwtime()) treasureLottery->ownBets.push_back({bet.dwtime(), bet.nindex(), bet.ntimes()});
  ownBetsTold();
}};

std::int64_t numberIn(const Record& record, std::string_view member) {
  const std::string text = record[member];
  return Cell(text).integer();
}

bool takeBets(const std::string& answer) {
  const std::vector<Record> told = readRecords(answer);
  for (const Record& record : told) {
    if (record.empty()) continue;
    const int treasure = static_cast<int>(numberIn(record, "key"));
    // A record with a key but no value means that no bets are known for that treasure, so its old
    // count goes.
    if (record.contains("value")) treasureLottery->bets[treasure] = {static_cast<int>(numberIn(record, "value")), server.time()};
    else treasureLottery->bets.erase(treasure);
  }
  // False for an answer without records; the callers then announce nothing.
  return !told.empty();
}

}  // namespace

int TreasureLottery::betsOn(int treasure) const {
  const auto known = bets.find(treasure);
  if (known == bets.end()) return 0;
  const auto round = rounds.find(treasure);
  const std::int64_t opened = round == rounds.end() ? 0 : round->second.dwTime;
  // If bets were told at 1000 and the round then closed until 1300, they still show at 1299 and
  // count as 0 from 1300 on. Without a known round the count stands.
  const bool ofLastRound = known->second.told < opened && opened <= server.time();
  return ofLastRound ? 0 : known->second.count;
}
bool TreasureLottery::soldOut(int treasure) const {
  const auto round = rounds.find(treasure);
  return round != rounds.end() && round->second.nTimes >= mydb_wontreasure_tbl[treasure]["限制次数"];
}
double TreasureLottery::secondsToNextRound(int treasure) const {
  const auto round = rounds.find(treasure);
  return round == rounds.end() ? 0 : std::max(0., static_cast<double>(round->second.dwTime) - server.clock());
}

void send_msg_2_163() { send(lottery::QueryLottery()); }
void send_msg_2_161(int treasure, int bets) {
  lottery::Bet bet;
  bet.set_type(mydb_wontreasure_tbl[treasure]["类型"]);
  bet.set_index(treasure);
  bet.set_count(bets);
  send(bet);
}
void send_msg_2_164(int row) {
  lottery::ExchangeLotteryPoints exchange;
  exchange.set_type(mydb_wontreasureitem_tbl[row]["类型"]);
  exchange.set_index(row);
  send(exchange);
}
Sent askForOwnBets() { return send(lottery::QueryBets()); }

void askForBets(int type) {
  httpPost(UtiltityTool.statisticsAddress(type == 0 ? "GetInfo/TreasureOne.php?" : "GetInfo/TreasureFive.php?"), "",
           [](const std::string& answer) {
             if (takeBets(answer)) treasureLotteryChanged();
           });
}
void askForBetsOn(int treasure, std::function<void()> told) {
  httpPost(UtiltityTool.statisticsAddress("GetInfo/TreasureGoods.php?"), formBody({{"goods", std::to_string(treasure)}}),
           [treasure, told = std::move(told)](const std::string& answer) {
             if (!takeBets(answer)) return;
             // Runs the callback only if a count is known after the answer, and before the general
             // event.
             if (treasureLottery->bets.contains(treasure)) told();
             treasureLotteryChanged();
           });
}
std::vector<TreasureLottery::Record> readWins(const std::string& answer) {
  std::vector<TreasureLottery::Record> wins;
  for (const Record& win : readRecords(answer))
    if (win.contains("goods"))
      wins.push_back({numberIn(win, "addtime"), static_cast<int>(numberIn(win, "goods")), 0, win["value"]});
  return wins;
}
