// Animal chess of the practice world. The server has come to the second pool.
#include "state/animal_chess.h"

#include <random>

#include "base/random.h"
#include "engine/http.h"
#include "practice/belongings.h"
#include "practice/player.h"
#include "proto/games.pb.h"

namespace {

constexpr int serverPool = 1, ingots = 701002, ticketPrice = 5, redrawPrice = 50, plays = 7388;

class Chess {
 public:
  explicit Chess(Player& player) : player(player) {
    layOut();
    tell();
  }

  void flip(int position) {
    if (position < 1 || position > chessPieces || up.contains(position)) return tell();
    if (tickets < 1) return tellShort();
    --tickets;
    turn(position);
    tell();
  }

  void flipAll() {
    const int left = chessPieces - static_cast<int>(up.size());
    if (tickets < left) return tellShort();
    tickets -= left;
    for (int position = 1; position <= chessPieces; ++position)
      if (!up.contains(position)) turn(position);
    tell();
  }

  void buy(int count) {
    if (count > 0 && spend(player, {{ingots, count * ticketPrice}})) tickets += count;
    tell();
  }
  void redraw() {
    if (spend(player, {{ingots, redrawPrice}})) layOut();
    tell();
  }

 private:
  void layOut() {
    up.clear();
    std::vector<int> common, super;
    for (const TableRow prize : mydb_doushou_tbl)
      if (prize["奖池类型"] == serverPool) (prize["是否超级奖励"] == 1 ? super : common).push_back(prize.key());
    superReward = anyOf(super);
    for (int position = 1; position <= chessPieces; ++position) under[position] = anyOf(common);
    under[random() % chessPieces + 1] = superReward;
  }

  void turn(int position) {
    up.insert(position);
    const TableRow prize = mydb_doushou_tbl[under[position]];
    if (under[position] == superReward) ++won[prize["物品ID"]];
    reward(player, {{prize["物品ID"], prize["物品数量"]}});
  }

  void tellShort() {
    refuse(player, Refusal::itemsShort);
    tell();
  }
  void tell() {
    games::Chess chess;
    chess.set_nticket(tickets);
    chess.set_ncurpool(serverPool);
    chess.set_nservercurpool(serverPool);
    for (const int position : up) {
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
    if (up.size() == chessPieces) layOut();  // the next board is told with its first piece
  }

  Player& player;
  int tickets = 60, superReward = 0;
  std::map<int, int> under, won;
  std::set<int> up;
  std::minstd_rand random;
};

const Feature chess{[](Player& player) {
  const auto chess = std::make_shared<Chess>(player);
  player.on<games::ChessFlip>(
      [chess](const auto& flip) { flip.type() == 2 ? chess->flipAll() : chess->flip(flip.position()); });
  player.on<games::BuyChessTickets>([chess](const auto& purchase) { chess->buy(purchase.count()); });
  player.on<games::RedrawChessBoard>([chess](const auto&) { chess->redraw(); });
}};

const bool counts = (answerLocally("GetInfo/AllWuxingProgressBar.php",
                                   [](const HttpRequest&) { return R"([{"num": ")" + std::to_string(plays) + R"("}])"; }),
                     true);
const bool ranks = (answerLocally("GetInfo/AllWuxingRet.php",
                                  [](const HttpRequest&) {
                                    return R"([{"key": 1, "value": "醉卧长安", "count": 846},
                                               {"key": 2, "value": "沐晚晴", "count": 711},
                                               {"key": 3, "value": "青丘月", "count": 503},
                                               {"key": -1, "value": "云中鹤", "count": 37}])";
                                  }),
                    true);

}  // namespace
