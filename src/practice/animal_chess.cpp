// Animal chess of the practice world. All boards use the second pool of prizes.
#include "state/animal_chess.h"

#include "base/random.h"
#include "base/text.h"
#include "practice/belongings.h"
#include "practice/editions.h"
#include "practice/mail.h"
#include "practice/money.h"
#include "practice/player.h"
#include "practice/prices.h"
#include "practice/recharges.h"
#include "practice/statistics.h"
#include "practice/web.h"
#include "proto/games.pb.h"

namespace {

constexpr int serverPool = 1, plays = 7388, ticketsADay = 60;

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
    if (beginsAnew(player.character, "chess")) payPrize();
    if (isFirstToday(player.character, "chess")) tickets = std::max(tickets, ticketsADay);
    tell();
  }

  // Who has turned too few pieces for the prize of his place gets the next one.
  void payPrize() {
    const int turned = std::exchange(piecesTurned(player.character), 0), place = placeAmong(rivals(), turned);
    for (const TableRow places : mydb_anqipaiming_tbl)
      if (turned > 0 && place <= places["最终排名"] && turned >= places["最低次数"]) return sendChessPrize(player, places.key());
  }

  Refusal flip(int position) {
    if (position < 1 || position > chessPieces || up.contains(position)) return Refusal::notPossible;
    if (tickets < 1) return Refusal::itemsShort;
    --tickets;
    turn(position);
    tell();
    return Refusal::none;
  }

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
    if (count > 0 && spend(player, {{ingots, count * int(Split(prices(), "|")[1])}})) tickets += count;
    tell();
  }
  void earn(const Payment& payment) {
    const Pieces rate = Split(Split(prices(), "|")[0], ":");
    tickets += int(rate[1]) * broughtBy(payment, player.character, rate[0]);
    tell();
  }
  void redraw() {
    if (spend(player, {{ingots, pricesOf(PageType::animalChess)["关键字3|key3"]}})) layOut();
    tell();
  }

 private:
  // "55:10|5": for every 55 ingots recharged, the player gets ten tickets; a ticket costs 5 ingots.
  static Cell prices() { return pricesOf(PageType::animalChess)["关键字4描述"]; }

  void layOut() {
    up.clear();
    std::vector<int> common, super;
    for (const TableRow prize : mydb_doushou_tbl)
      if (prize["奖池类型"] == serverPool) (prize["是否超级奖励"] == 1 ? super : common).push_back(prize.key());
    superReward = anyOf(super);
    for (int position = 1; position <= chessPieces; ++position) under[position] = anyOf(common);
    under[randomNumber(1, chessPieces)] = superReward;
  }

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
    chess.set_ncurpool(serverPool);
    chess.set_nservercurpool(serverPool);
    for (const auto& [position, turned] : up) {
      auto& piece = *chess.add_detailinfo();
      piece.set_npos(position);
      piece.set_nitemindex(under[position]);
    }
    chess.set_allgot(up.size() == chessPieces);
    for (const auto& [item, times] : won) (*chess.mutable_superinfo())[item] = times;
    const TableRow prize = mydb_doushou_tbl[superReward];
    chess.set_ncursuperaward(superReward);
    chess.set_ncanget(prize["个人可获得次数"] - won[prize["物品ID"]]);
    player.reply(chess);
    if (up.size() == chessPieces) layOut();  // the client hears of the next board when its first piece is turned
  }

  Player& player;
  std::map<int, int>& kept = player.character.grown["chess"];
  int &tickets = kept[0], &superReward = kept[1];
  // The prizes under the pieces, by position; the positions that have been turned; how often each super reward has been won.
  std::map<int, int>&under = player.character.grown["chess board"], &up = player.character.grown["chess turned"],
                &won = player.character.grown["chess won"];
};

const Feature chess{[](Player& player) {
  const auto chess = std::make_shared<Chess>(player);
  eachDay(player, [chess] { chess->beginDay(); });
  player.listen(player.pays, [chess](const Payment& payment) { chess->earn(payment); });
  player.on<games::ChessFlip>(
      [chess](const auto& flip) { return flip.type() == 2 ? chess->flipAll() : chess->flip(flip.position()); });
  player.on<games::BuyChessTickets>([chess](const auto& purchase) { chess->buy(purchase.count()); });
  player.on<games::RedrawChessBoard>([chess](const auto&) { chess->redraw(); });
}};

const Service counts{"GetInfo/AllWuxingProgressBar.php",
                     [](const HttpRequest&) { return R"([{"num": ")" + std::to_string(plays) + R"("}])"; }};
const Service ranks{"GetInfo/AllWuxingRet.php", [](const HttpRequest&) {
                      return rankingWith(rivals(), {"key", "value", "count"},
                                         [](PracticeCharacter& hero) { return StatisticsEntry{.amount = piecesTurned(hero)}; });
                    }};

}  // namespace
