// The spirit-stone mine of the practice world.
#include "state/spirit_mine.h"

#include <random>
#include <set>

#include "base/random.h"
#include "base/text.h"
#include "practice/belongings.h"
#include "practice/people.h"
#include "practice/player.h"
#include "proto/games.pb.h"

namespace {

constexpr int ingotCost = 309, badgeCost = 324, ingots = 701002, yield = 20, limit = 5;

class Mine {
 public:
  explicit Mine(Player& player) : player(player) {}

  void dig(int position, int way) {
    if (position > mineVeins || !pay(way)) return;
    constexpr int luck[] = {1, 1, 1, 1, 1, 2, 2, 3, 5};
    const int times = anyOf(luck);
    if (dug.size() == mineVeins || dug.contains(position)) dug.clear();  // he has restored them
    if (position < 1)
      for (position = 1; dug.contains(position);) ++position;
    dug.insert(position);
    stones += yield * times;
    gained += yield * times;
    games::Dug found;
    found.set_position(position);
    found.set_multiplier(times);
    player.reply(found);
    tell();
  }

  void buy(int goods) {
    const TableRow row = mydb_mineshop_tbl[goods];
    if (!row || stones < row["矿石"] || gained < row["历史矿石"] || bought[goods] >= limit) return;
    stones -= static_cast<int>(row["矿石"]);
    ++bought[goods];
    reward(player, {{row["物品ID"], row["数量"]}});
    tell();
  }

  void tell() {
    games::Mine mine;
    mine.set_mine(stones);
    mine.set_minehistory(gained);
    for (const int position : dug) mine.add_dug(position);
    for (const TableRow row : mydb_mineshop_tbl) {
      auto& goods = *mine.add_goods();
      goods.set_index(row.key());
      goods.set_buytimes(bought[row.key()]);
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
    for (const Person& person : people) add(++rank, person.name, static_cast<int>(person.power / 10));
    add(-1, player.character.name, gained);
    player.reply(ranking);
  }

 private:
  bool pay(int way) {
    if (way == forIngots) return spend(player, {{ingots, globalValue(ingotCost)}});
    const int left = player.hero.nowbadge() - static_cast<int>(globalValue(badgeCost));
    if (left < 0) return !refuse(player, Refusal::itemsShort);
    player.hero.set_nowbadge(left);
    logic::HeroRecord changed;
    changed.set_nowbadge(left);
    player.reply(changed);
    return true;
  }

  Player& player;
  int stones = 640, gained = 2600;
  std::set<int> dug;
  std::map<int, int> bought;
  std::minstd_rand random;
};

const Feature spiritMine{[](Player& player) {
  const auto mine = std::make_shared<Mine>(player);
  player.on<games::QueryMine>([mine](const auto&) { mine->tell(); });
  player.on<games::QueryMineRanking>([mine](const auto&) { mine->tellRanking(); });
  player.on<games::Dig>([mine](const auto& dig) { mine->dig(dig.position(), dig.way()); });
  player.on<games::BuyFromMine>([mine](const auto& purchase) { mine->buy(purchase.goods()); });
}};

}  // namespace
