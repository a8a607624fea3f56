// The treasure lottery of the practice world, and the draw of sky wealth.
#include "state/treasure_lottery.h"

#include "base/random.h"
#include "base/record.h"
#include "base/text.h"
#include "practice/belongings.h"
#include "practice/daily_draws.h"
#include "practice/editions.h"
#include "practice/game_server.h"
#include "practice/mail.h"
#include "practice/money.h"
#include "practice/people.h"
#include "practice/player.h"
#include "practice/prices.h"
#include "practice/today.h"
#include "practice/web.h"
#include "proto/lottery.pb.h"

namespace {

std::int64_t now() { return static_cast<std::int64_t>(systemTime()); }

// The round of each treasure. Other players have already bet: nearly enough for some treasures, and others are sold out.
struct Round {
  // The hero's own bets aren't in othersBets; betsOn() adds them. drawn counts the finished rounds
  // of this treasure, and othersBet() adds nothing before opensAt.
  int othersBets = 0, drawn = 0;
  std::int64_t opensAt = 0;
  std::string winner;
};
// The rounds are made at the first call and last until the program ends. Lottery and the
// statistics service work on the same map, and as nothing is erased from it, references to a Round
// stay valid.
std::map<int, Round>& rounds() {
  static std::map<int, Round> rounds = [] {
    std::map<int, Round> begun;
    for (const TableRow treasure : mydb_wontreasure_tbl) {
      const int index = treasure.key(), wanted = treasure["最大次数"], limit = treasure["限制次数"];
      const unsigned number = index;      // which may be below 0
      // place also picks a name from people, so it must lie between 0 and 5. A signed remainder of
      // a negative index would be negative.
      const int place = int(number % 6);  // every sixth treasure has the same state
      // Treasure 8 with 100 wanted bets starts with 56, since 8 * 37 % 80 is 56; this share stays
      // below 80 percent. Place 1 lacks just two bets, place 0 has used up its draws, and the
      // others have at least one left. Place 4 opens after 275 seconds.
      begun[index] = {.othersBets = place == 1 ? wanted - 2 : wanted * int(number * 37 % 80) / 100,
                      .drawn = place == 0 ? limit : std::min(place, limit - 1),
                      .opensAt = place == 4 ? now() + 275 : 0,
                      .winner = people[place].name};
    }
    return begun;
  }();
  return rounds;
}

// The hero's bets in the present rounds, by treasure. Unlike the rounds, they are saved.
std::map<int, int>& stakesOf(PracticeCharacter& character) { return character.grown["lottery stakes"]; }
// The total that decides whether a round is full. The statistics service relies on the default
// hero and may have none, in which case only the others' bets count.
int betsOn(int treasure, PracticeCharacter* hero = presentCharacter()) {
  return rounds()[treasure].othersBets + (hero ? stakesOf(*hero)[treasure] : 0);
}

// Runs the rounds for one player. Bets come from bet() and, once a minute, from othersBet(); both
// end in drawIfFull(), which starts a timer for draw() when the wanted number is reached. draw()
// then picks the winner and begins the next round.
class Lottery {
 public:
  explicit Lottery(Player& player) : player(player), kept(player.character.grown["treasure lottery"]) {
    constexpr int atFirst = 320;
    // Tests for the key rather than for 0, so a player who has spent all points doesn't get the
    // first ones again.
    if (!kept.contains(points)) kept[points] = fromBefore(player.character, atFirst);
    // Treasure 2 is entered as 2 bets made 10800 seconds ago. These entries go into bets alone,
    // not into the saved keptBets.
    for (const int treasure : fromBefore(player.character, std::vector{2, 3}))
      bets.push_back({now() - treasure * 5400, treasure, treasure});
    // Undoes the packing of bet(): 30005 is treasure 3 with 5 bets. The time was saved as an int,
    // and reading it as unsigned keeps seconds above the range of an int positive.
    for (const auto& [time, bet] : keptBets)
      bets.push_back({static_cast<std::uint32_t>(time), bet / mostAtOnce, bet % mostAtOnce});
    eachDay(player, [this] { tell(); });
    for (const TableRow treasure : mydb_wontreasure_tbl) drawIfFull(treasure);  // if the player logged out before the draw
    player.every(60, [this] { othersBet(); });
  }

  void tell() const {
    constexpr int granted = 60;
    lottery::LotteryStatus status;
    status.set_ntotaltimes(granted);
    status.set_nnowtimes(spent());
    status.set_njf(kept[points]);
    for (const auto& [index, round] : rounds()) {
      auto& told = *status.add_info();
      told.set_nindex(index);
      told.set_ntimes(round.drawn);
      told.set_dwtime(round.opensAt);
      told.set_name(utf2asc(round.winner));
    }
    player.reply(status);
  }

  // Takes a bet and notes it in three places: bets for the list shown to the player, keptBets to
  // save that list, and the stakes, which count in the present round.
  Refusal bet(int treasure, int count) {
    const TableRow row = mydb_wontreasure_tbl[treasure];
    // With 98 of 100 bets placed, 2 more are taken and 3 refused. The check against mostAtOnce
    // comes before the sum, which therefore can't overflow through count, and it guarantees that
    // count fits into the packed record.
    if (!row || count < 1 || count >= mostAtOnce || betsOn(treasure, &player.character) + count > row["最大次数"] ||
        rounds()[treasure].drawn >= row["限制次数"])
      return Refusal::soldOut;
    // Nothing is recorded before the payment has succeeded.
    const Refusal refusal = charge(player, {{ingots, static_cast<int>(row["元宝"] * count)}});
    if (refusal != Refusal::none) return refusal;
    const int chips = static_cast<int>(row["消耗次数"] * count);
    spent() += chips;
    // Each chip used earns 10 points, which exchange() takes as payment.
    kept[points] += 10 * chips;
    bets.push_back({now(), treasure, count});
    int moment = static_cast<int>(now());
    while (keptBets.contains(moment)) ++moment;  // several bets in one second
    keptBets[moment] = treasure * mostAtOnce + count;
    stakesOf(player.character)[treasure] += count;
    lottery::BetTaken taken;
    taken.set_ntype(row["类型"]);
    taken.set_nindex(treasure);
    taken.set_ncount(count);
    tell();
    player.reply(taken);
    // Comes after the stake is recorded, as this bet may be the one that fills the round.
    drawIfFull(row);
    return Refusal::none;
  }

  Refusal exchange(int goods) {
    const TableRow row = mydb_wontreasureitem_tbl[goods];
    if (!row || kept[points] < row["所需积分"]) return row ? Refusal::pointsShort : Refusal::notForSale;
    const std::vector<Stack> things{{row["物品ID"], row["物品数量"]}};
    // The price is empty because the points lie in kept, not among the currencies. A refusal here
    // must come before the points are taken.
    if (const Refusal refusal = charge(player, {}, 0, things); refusal != Refusal::none) return refusal;
    kept[points] -= int(row["所需积分"]);
    reward(player, things);
    lottery::LotteryPoints told;
    told.set_njf(kept[points]);
    player.reply(told);
    return Refusal::none;
  }

  // Lists the bets of past rounds too, since a draw erases the stakes but not these records.
  void tellBets() const {
    lottery::Bets told;
    for (const auto& bet : bets) {
      auto& record = *told.add_records();
      record.set_dwtime(bet.dwTime);
      record.set_nindex(bet.nIndex);
      record.set_ntimes(bet.nTimes);
    }
    player.reply(told);
  }

 private:
  // Adds one bet to each open round. A full round is skipped because its draw is already pending:
  // another bet would exceed the wanted number and set a new timer.
  void othersBet() {
    for (const TableRow treasure : mydb_wontreasure_tbl) {
      Round& round = rounds()[treasure.key()];
      const bool isFull = betsOn(treasure.key(), &player.character) >= treasure["最大次数"];
      if (isFull || round.opensAt > now() || round.drawn >= treasure["限制次数"]) continue;
      ++round.othersBets;
      drawIfFull(treasure);
    }
  }
  void drawIfFull(const TableRow& row) {
    Round& round = rounds()[row.key()];
    // The draw follows 4 seconds later. The timer keeps a copy of the row but a reference to the
    // round, which stays in the static map.
    if (round.drawn < row["限制次数"] && betsOn(row.key(), &player.character) >= row["最大次数"])
      drawing[row.key()] = after(4, [this, row, &round] { draw(row, round); });
  }
  void draw(const TableRow& row, Round& round) {
    // The hero's chance is the share of the bets: with 5 of 100, the numbers 1 to 5 win. Without a
    // stake the hero can't win, as the lowest number is 1.
    const bool wins = randomNumber(1, betsOn(row.key(), &player.character)) <= stakesOf(player.character)[row.key()];
    // Must come after the comparison above, which needs the stake. Without it, the old bets would
    // count in the next round.
    stakesOf(player.character).erase(row.key());
    // Replaces the whole round, so othersBets, which isn't named, goes back to 0. The others wait
    // 30 seconds before they bet again.
    round = {.drawn = round.drawn + 1,
             .opensAt = now() + 30,
             .winner = wins ? player.character.name : people[randomNumber(0, 5)].name};
    if (wins) sendTreasure(player, row.key());
    tell();
  }

  enum Kept { points };
  int& spent() const { return doneToday(player.character, "treasure lottery")[0]; }  // chips used today
  Player& player;
  std::map<int, int>& kept;
  // Saved bets are packed with this factor, so another value would make existing records read as
  // other treasures and counts.
  static constexpr int mostAtOnce = 10'000;
  std::map<int, int>& keptBets = player.character.grown["lottery bets"];  // by their time: treasure * mostAtOnce + count
  std::vector<TreasureLottery::Record> bets;
  // One timer for each treasure, so several draws can be pending at once.
  std::map<int, Timer> drawing;  // by treasure
};

// The handlers share one Lottery, which lives as long as one of them holds it.
const Feature treasures{[](Player& player) {
  const auto draw = std::make_shared<Lottery>(player);
  player.on<lottery::QueryLottery>([draw](const auto&) { draw->tell(); });
  player.on<lottery::Bet>([draw](const auto& request) { return draw->bet(request.index(), request.count()); });
  player.on<lottery::ExchangeLotteryPoints>([draw](const auto& request) { return draw->exchange(request.index()); });
  player.on<lottery::QueryBets>([draw](const auto&) { draw->tellBets(); });
}};

// Returns the entry of sky wealth for this day.
TableRow wealthOf(PracticeCharacter& hero, int day) {
  const std::vector<TableRow>& days = entriesOf(pricesOf(PageType::skyWealth)["主条目|mainId"]);
  // numberOf() counts from 1, hence the subtraction. Without entries the result is an empty row.
  return days.empty() ? TableRow() : days[editionOf(hero, static_cast<int>(days.size())).numberOf(day) - 1];
}
// Returns how often players have joined today's draw. Another player does so every two minutes.
int joinsToday() {
  PracticeCharacter* const hero = presentCharacter();
  // After 3600 seconds of the day, 30 others have joined. The count stops growing at the end of
  // the draw; the hero's own joins are stored under the key of the day's entry.
  return std::min(static_cast<int>(server.ofDay()), skyWealthDraw.endsAt) / 120 +
         (hero ? hero->activityClaims[wealthOf(*hero, today()).key()] : 0);
}

const Feature skyWealth{[](Player& player) {
  // The prize is looked up by the day that was won, which need not be the present one.
  skyWealthDraw.whenWon(player, [&player](int day) { sendDrawPrize(player, wealthOf(player.character, day).key()); });
}};

std::string betsOfType(int type) {
  std::string list;
  for (const auto& [index, round] : rounds())
    if (mydb_wontreasure_tbl[index]["类型"] == type)
      list +=
          (list.empty() ? "" : ",") + ("{\"key\":" + std::to_string(index)) + ",\"value\":" + std::to_string(betsOn(index)) + "}";
  return "[" + list + "]";
}

// The answers of the statistics service.
const Service services[] = {
    {"GetInfo/TreasureOne.php", [](const HttpRequest&) { return betsOfType(0); }},
    {"GetInfo/TreasureFive.php", [](const HttpRequest&) { return betsOfType(1); }},
    {"GetInfo/TreasureGoods.php",
     [](const HttpRequest& request) {
       // Takes what follows the first equals sign. If there is none, find() returns npos, adding 1
       // wraps it to 0, and the whole body is taken as the index.
       const std::string index = request.body.substr(request.body.find('=') + 1);
       return R"([{"key":)" + index + R"(,"value":)" + std::to_string(betsOn(Cell(index))) + "}]";
     }},
    {"GetInfo/TreasureRolename.php",
     [](const HttpRequest&) {
       PracticeCharacter* const hero = presentCharacter();
       if (!hero) return std::string("[]");
       std::map<std::int64_t, int> wins = fromBefore(*hero, std::map<std::int64_t, int>{{now() - 9000, 3}});
       // The map orders the wins by time, so the oldest gets key 1. If two have the same time,
       // emplace() keeps the one already there.
       for (const auto& [sent, treasure] : treasuresSent(*hero)) wins.emplace(static_cast<std::uint32_t>(sent), treasure);
       std::string list;
       for (int key = 0; const auto& [time, treasure] : wins)
         list += (list.empty() ? "" : ",") + writeRecord({{"key", std::to_string(++key)},
                                                          {"goods", std::to_string(treasure)},
                                                          {"addtime", std::to_string(time)},
                                                          {"value", hero->name}});
       return "[" + list + "]";
     }},
    {"GetInfo/AllMoneyRet.php",
     [](const HttpRequest&) {
       // The winners are added only once today's draw has taken place. Before that, the answer
       // holds just the number of joins, under key -1.
       const bool drawn = skyWealthDraw.latest() == today();
       return "[" + writeRecord({{"key", "-1"}, {"value", std::to_string(joinsToday())}}) +
              (drawn ? "," + skyWealthDraw.winnersOf(today()) : "") + "]";
     }},
};

}  // namespace
