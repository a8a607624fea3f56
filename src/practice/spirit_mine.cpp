// The spirit-stone mine of the practice world.
#include "state/spirit_mine.h"

#include "base/globals.h"
#include "base/random.h"
#include "base/text.h"
#include "practice/badges.h"
#include "practice/belongings.h"
#include "practice/kept.h"
#include "practice/money.h"
#include "practice/people.h"
#include "practice/player.h"
#include "practice/today.h"
#include "proto/games.pb.h"

namespace {

constexpr int yield = 20, limit = 5;

class Mine {
 public:
  explicit Mine(Player& player) : player(player) {}

  Refusal dig(int position, int way) {
    if (position > mineVeins) return Refusal::notPossible;
    if (const Refusal refusal = pay(way); refusal != Refusal::none) return refusal;
    constexpr int luck[] = {1, 1, 1, 1, 1, 2, 2, 3, 5};
    const int times = anyOf(luck);
    if (std::ssize(dug) == mineVeins || dug.contains(position)) dug.clear();  // the client has restored the veins
    if (position < 1)
      for (position = 1; dug.contains(position);) ++position;
    dug[position] = 1;
    stones += yield * times;
    gained += yield * times;
    games::Dug found;
    found.set_position(position);
    found.set_multiplier(times);
    player.reply(found);
    tell();
    return Refusal::none;
  }

  Refusal buy(int goods) {
    const TableRow row = mydb_mineshop_tbl[goods];
    if (!row || gained < row["历史矿石"]) return Refusal::notPossible;
    if (bought()[goods] >= limit) return Refusal::soldOut;
    if (stones < row["矿石"]) return Refusal::itemsShort;
    stones -= static_cast<int>(row["矿石"]);
    ++bought()[goods];
    reward(player, {{row["物品ID"], row["数量"]}});
    tell();
    return Refusal::none;
  }

  void tell() {
    games::Mine mine;
    mine.set_mine(stones);
    mine.set_minehistory(gained);
    for (const auto& [position, done] : dug) mine.add_dug(position);
    for (const TableRow row : mydb_mineshop_tbl) {
      auto& goods = *mine.add_goods();
      goods.set_index(row.key());
      goods.set_buytimes(bought()[row.key()]);
      goods.set_totaltimes(limit);
    }
    player.reply(mine);
  }

  void tellRanking() const {
    games::MineRanking ranking;
    const auto add = [&](int rank, const std::string& name, int amount) {
      auto& entry = *ranking.add_players();
      entry.set_rank(rank);
      entry.set_rolename(utf2asc(name));
      entry.set_integral(amount);
    };
    int rank = 0;
    for (const Person& person : people) add(++rank, person.name, static_cast<int>(person.power()));
    add(-1, player.character.name, gained);
    player.reply(ranking);
  }

 private:
  Refusal pay(int way) {
    if (way == forIngots) return charge(player, {{ingots, globalValue(Global::ingotsPerVein)}});
    return chargeBadges(player, globalValue(Global::badgesPerVein));
  }

  Player& player;
  std::map<int, int>& kept = player.character.grown["spirit mine"];
  int &stones = keptFrom(fromBefore(player.character, 640), kept, 0),
      &gained = keptFrom(fromBefore(player.character, 2600), kept, 1);
  std::map<int, int>& dug = player.character.grown["spirit veins"];  // by position
  std::map<int, int>& bought() { return doneToday(player.character, "spirit mine"); }
};

const Feature spiritMine{[](Player& player) {
  const auto mine = std::make_shared<Mine>(player);
  eachDay(player, [mine] { mine->tell(); });
  player.on<games::QueryMine>([mine](const auto&) { mine->tell(); });
  player.on<games::QueryMineRanking>([mine](const auto&) { mine->tellRanking(); });
  player.on<games::Dig>([mine](const auto& dig) { return mine->dig(dig.position(), dig.way()); });
  player.on<games::BuyFromMine>([mine](const auto& purchase) { return mine->buy(purchase.goods()); });
}};

}  // namespace
