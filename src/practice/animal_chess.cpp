// Animal chess of the practice world.
#include "state/animal_chess.h"

#include "base/random.h"
#include "base/text.h"
#include "practice/belongings.h"
#include "practice/editions.h"
#include "practice/game_server.h"
#include "practice/mail.h"
#include "practice/money.h"
#include "practice/player.h"
#include "practice/prices.h"
#include "practice/recharges.h"
#include "practice/statistics.h"
#include "practice/web.h"
#include "proto/games.pb.h"

namespace {

// What all players together have reached on a day of the event.
struct Progress {
  int plays, pool;
};
// The table has one entry for each of seven days, so present() must lie between 1 and 7. On day 3
// the index is 2, which gives 7388 plays and pool 1.
Progress progressOf(PracticeCharacter& hero) {
  constexpr Progress byDay[] = {{900, 0}, {3600, 0}, {7388, 1}, {11'200, 2}, {17'500, 3}, {24'000, 3}, {28'888, finalPool}};
  return byDay[editionOf(hero).present() - 1];
}

// Returns a reference to the saved counter, so turn() can raise it in place and payPrize() can
// read and reset it in one step.
int& piecesTurned(PracticeCharacter& character) {
  return keptFrom(fromBefore(character, 37), character.grown["chess pieces"], 0);
}

const std::vector<StatisticsEntry>& rivals() {
  static const std::vector<StatisticsEntry> rivals{{"醉卧长安", 846}, {"沐晚晴", 711}, {"青丘月", 503}};
  return rivals;
}

class Chess {
 public:
  explicit Chess(Player& player) : player(player) {
    if (under.empty()) layOut();
  }
  void beginDay() {
    // The prize is paid from the count of the past edition. Clearing won afterwards makes the
    // super rewards winnable again before a board may be dealt below.
    if (newEditionSinceLastCall(player.character, "chess")) {
      payPrize();
      won.clear();
    }
    if (isFirstCallToday(player.character, "chess")) chances.beginDay();
    // A board with turned pieces stays as it is when the day's pool changes; the new pool then
    // comes with the next deal.
    if (up.empty() && pool() != progressOf(player.character).pool) layOut();
    tell();
  }

  // Who has turned too few pieces for the prize of his place gets the next one.
  void payPrize() {
    // Setting the counter to 0 while reading it starts the new edition afresh and keeps the same
    // pieces from being paid for twice.
    const int turned = std::exchange(piecesTurned(player.character), 0), place = placeAmong(rivals(), turned);
    // The rows have to stand in order of rising place, because the first one whose two conditions
    // hold is paid and ends the search. Without a turned piece there is no prize.
    for (const TableRow places : mydb_anqipaiming_tbl)
      if (turned > 0 && place <= places["最终排名"] && turned >= places["最低次数"]) return sendChessPrize(player, places.key());
  }

  Refusal flip(int position) {
    // Positions count from 1. This check comes before the ticket is taken, so asking again for a
    // turned piece costs nothing.
    if (position < 1 || position > chessPieces || up.contains(position)) return Refusal::notPossible;
    if (tickets < 1) return Refusal::itemsShort;
    --tickets;
    turn(position);
    tell();
    return Refusal::none;
  }

  // Turns all remaining pieces or none: with 4 left and 3 tickets, nothing changes.
  Refusal flipAll() {
    const int left = chessPieces - static_cast<int>(up.size());
    if (tickets < left) return Refusal::itemsShort;
    tickets -= left;
    for (int position = 1; position <= chessPieces; ++position)
      if (!up.contains(position)) turn(position);
    tell();
    return Refusal::none;
  }

  void buy(int count) {
    // A count below 1 must not reach spend(), where it would make the price zero or negative. At
    // "55:10|5", 3 tickets cost 15 ingots.
    if (count > 0 && spend(player, {{ingots, count * int(Split(prices(), "|")[1])}})) chances.buy(count);
    tell();
  }
  void earn(const Payment& payment) {
    // "55:10|5" is first cut at the bar and then at the colon, so rate[0] is 55 and rate[1] is 10.
    // If broughtBy() returns 2, the player gets 20 tickets.
    const Pieces rate = Split(Split(prices(), "|")[0], ":");
    chances.buy(int(rate[1]) * broughtBy(payment, player.character, rate[0]));
    tell();
  }
  void redraw() {
    if (spend(player, {{ingots, pricesOf(PageType::animalChess)["关键字3|key3"]}})) layOut();
    tell();
  }

 private:
  // "55:10|5": for every 55 ingots recharged, the player gets ten tickets; a ticket costs 5 ingots.
  static Cell prices() { return pricesOf(PageType::animalChess)["关键字4描述"]; }

  // Deals a board from the pool of the day. It also chooses superReward, from which pool() and
  // tell() later read, so the two must change together.
  void layOut() {
    up.clear();
    const int opened = progressOf(player.character).pool;
    std::vector<int> common, super, usedUp;
    // Rows of the pool fall into three lists: ordinary prizes, super rewards that can still be
    // won, and those whose limit is reached. A limit of 2 with 2 wins leaves 0, so that row goes
    // to usedUp.
    for (const TableRow prize : mydb_doushou_tbl)
      if (prize["奖池类型"] == opened)
        (prize["是否超级奖励"] != 1 ? common : left(prize.key()) > 0 ? super : usedUp).push_back(prize.key());
    // The present super reward is dropped only if another remains, so the list can't become empty
    // here.
    if (super.size() > 1) std::erase(super, superReward);  // the player may have paid for another one
    // Even if all are used up, one is chosen, because pool() needs its row. It is then not laid
    // under a piece.
    superReward = anyOf(super.empty() ? usedUp : super);
    for (int position = 1; position <= chessPieces; ++position) under[position] = anyOf(common);
    // Replaces the ordinary prize at one position, so a board holds at most one super reward.
    if (!super.empty()) under[randomNumber(1, chessPieces)] = superReward;
  }

  int pool() const { return mydb_doushou_tbl[superReward]["奖池类型"]; }  // of the present board
  // Returns how often the player can still win a super reward.
  int left(int prize) const {
    // Wins are counted by item, not by row, so rows with the same item share one count. Looking up
    // an item that was never won adds it to won with 0.
    const TableRow row = mydb_doushou_tbl[prize];
    return row["个人可获得次数"] - won[row["物品ID"]];
  }

  // Callers must have checked the position and taken the ticket. Afterwards they call tell(),
  // which deals the next board once this one is full.
  void turn(int position) {
    up[position] = 1;
    ++piecesTurned(player.character);
    const TableRow prize = mydb_doushou_tbl[under[position]];
    if (under[position] == superReward) ++won[prize["物品ID"]];
    reward(player, {{prize["物品ID"], prize["物品数量"]}});
  }

  void tell() {
    games::Chess chess;
    chess.set_nticket(tickets);
    chess.set_ncurpool(pool());
    chess.set_nservercurpool(progressOf(player.character).pool);
    chess.set_nserverpoolchangetime(Edition{today()}.beginsAt());  // pools open at midnight
    // Only turned pieces are sent, so the client doesn't learn what lies under the others.
    for (const auto& [position, turned] : up) {
      auto& piece = *chess.add_detailinfo();
      piece.set_npos(position);
      piece.set_nitemindex(under[position]);
    }
    chess.set_allgot(up.size() == chessPieces);
    for (const auto& [item, times] : won) (*chess.mutable_superinfo())[item] = times;
    chess.set_ncursuperaward(superReward);
    chess.set_ncanget(left(superReward));
    player.reply(chess);
    if (up.size() == chessPieces) layOut();  // the client hears of the next board when its first piece is turned
  }

  Player& player;
  // A std::map keeps references to its elements valid while others are added, so the members below
  // can refer into it. It must be declared before them, as they are initialized from it.
  std::map<int, int>& kept = player.character.grown["chess"];
  int &tickets = kept[0], &superReward = kept[1];
  Chances chances{.left = tickets, .paid = kept[2], .perDay = 60};
  // The prizes under the pieces, by position; the positions that have been turned; how often each super reward has been won.
  std::map<int, int>&under = player.character.grown["chess board"], &up = player.character.grown["chess turned"],
                &won = player.character.grown["chess won"];
};

// The handlers share one Chess object and keep it alive. Its constructor deals a missing board
// before beginDay() asks for the pool.
const Feature chess{[](Player& player) {
  const auto chess = std::make_shared<Chess>(player);
  eachDay(player, [chess] { chess->beginDay(); });
  player.listen(player.pays, [chess](const Payment& payment) { chess->earn(payment); });
  player.on<games::ChessFlip>(
      [chess](const auto& flip) { return flip.type() == 2 ? chess->flipAll() : chess->flip(flip.position()); });
  player.on<games::BuyChessTickets>([chess](const auto& purchase) { chess->buy(purchase.count()); });
  player.on<games::RedrawChessBoard>([chess](const auto&) { chess->redraw(); });
}};

// The number is sent as a string: [{"num": "900"}] on the first day, and "0" if no character is
// present.
const Service counts{"GetInfo/AllWuxingProgressBar.php", [](const HttpRequest&) {
                       PracticeCharacter* const hero = presentCharacter();
                       return R"([{"num": ")" + std::to_string(hero ? progressOf(*hero).plays : 0) + R"("}])";
                     }};
const Service ranks{"GetInfo/AllWuxingRet.php", [](const HttpRequest&) {
                      return rankingWith(rivals(), {"key", "value", "count"},
                                         [](PracticeCharacter& hero) { return StatisticsEntry{.amount = piecesTurned(hero)}; });
                    }};

}  // namespace
