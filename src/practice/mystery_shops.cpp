// Shops with changing goods, and bundles.
#include "state/mystery_shops.h"

#include <algorithm>
#include <map>
#include <random>

#include "base/random.h"
#include "practice/belongings.h"
#include "practice/player.h"
#include "proto/festivals.pb.h"
#include "state/merge.h"

namespace {

constexpr int ingots = 701002, gold = 701001;
constexpr int forPoints = 3;
constexpr double lasting = 2 * 60 * 60;

class Shops {
 public:
  explicit Shops(Player& player) : player(player) {}

  void tell(int type) {
    if (!mydb_mystershopsetup_tbl.has(type)) return;
    if (!shelves.contains(type)) fill(type);
    player.reply(shelves[type]);
  }

  void refresh(int type) {
    if (!isBoughtOut(type) && !spend(player, {{ingots, mydb_mystershopsetup_tbl[type]["商品刷新价格"]}})) return;
    fill(type);
    tell(type);
  }

  void buy(int type, int cell) {
    for (auto& goods : *shelves[type].mutable_infos()) {
      const TableRow row = mystershop_tbl_index(goods.itemid(), goods.count(), type);
      if (goods.cell() != cell || !row || goods.times() >= limitOf(row)) continue;
      int& points = player.character.grown["anniversary"][0];
      if (type == forPoints) {
        if (points < row["积分"]) return;
        points -= int(row["积分"]);
        festivals::Points left;
        left.set_totalscore(points);
        player.reply(left);
      } else if (!spend(player, {row["金币"] ? Stack{gold, row["金币"]} : Stack{ingots, row["元宝"]}})) {
        return;
      }
      goods.set_times(goods.times() + 1);
      reward(player, {{goods.itemid(), goods.count()}});
    }
    tell(type);
  }

 private:
  static int limitOf(const TableRow& row) { return std::max<int>(1, row["次数"]); }
  // Then new goods come for nothing.
  bool isBoughtOut(int type) {
    return type != forPoints && std::ranges::all_of(shelves[type].infos(), [type](const auto& goods) {
             return goods.times() >= limitOf(mystershop_tbl_index(goods.itemid(), goods.count(), type));
           });
  }

  void fill(int type) {
    std::vector<TableRow> all;
    for (const TableRow row : mydb_mystershop_tbl)
      if (row["类型"] == type) all.push_back(row);
    for (std::size_t i = all.size(); i > 1; --i) std::swap(all[i - 1], all[randomNumber(0, static_cast<int>(i) - 1)]);
    const std::size_t places = type == forPoints ? 4 : 8;
    festivals::MysteryShop& shelf = shelves[type];
    shelf.Clear();
    shelf.set_type(type);
    shelf.set_time(static_cast<std::int64_t>(systemTime() + lasting));
    for (std::size_t i = 0; i < std::min(places, all.size()); ++i) {
      auto& goods = *shelf.add_infos();
      goods.set_cell(static_cast<int>(i) + 1);
      goods.set_itemid(all[i]["物品ID"]);
      goods.set_count(all[i]["数量"]);
    }
  }

  Player& player;
  std::map<int, festivals::MysteryShop> shelves;
};

const Feature mysteryShops{[](Player& player) {
  const auto shops = std::make_shared<Shops>(player);
  player.on<festivals::QueryMysteryShop>([=](const auto& request) { shops->tell(request.type()); });
  player.on<festivals::RefreshMysteryShop>([=](const auto& request) { shops->refresh(request.type()); });
  player.on<festivals::BuyFromMysteryShop>([=](const auto& request) { shops->buy(request.type(), request.cell()); });
}};

// Bundle n: 1 bought, 2 claimed today as well. Place 0 is the bonus for all of them.
void tellBundles(Player& player) {
  std::map<int, int>& bundles = player.character.grown["bundles"];
  festivals::Bundles told;
  std::uint32_t bought = 0, claimed = 0;
  bool all = true;
  for (const TableRow row : mydb_juhuasuan_tbl) {
    const int id = row.key();
    if (!id) continue;
    bought |= std::uint32_t(bundles[id] >= 1) << id;
    claimed |= std::uint32_t(bundles[id] == 2) << id;
    all &= bundles[id] >= 1;
  }
  told.set_buylog(bought | std::uint32_t(all) | std::uint32_t(bundles[0]) << 31);
  told.set_daylog(claimed);
  player.reply(told);
}

const Feature bundleSeller{[](Player& player) {
  player.on<festivals::QueryBundles>([&player](const auto&) { tellBundles(player); });
  player.on<festivals::BuyBundle>([&player](const festivals::BuyBundle& request) {
    std::map<int, int>& bundles = player.character.grown["bundles"];
    for (const TableRow row : mydb_juhuasuan_tbl) {
      const int id = row.key();
      if (!id || bundles[id] || (request.id() && request.id() != id) || !spend(player, {{ingots, row["价格"]}})) continue;
      player.character.grown["bundles"][id] = 1;
      reward(player, {{row["物品"], row["第一次购买数量"]}});
    }
    tellBundles(player);
  });
  player.on<festivals::ClaimBundle>([&player](const festivals::ClaimBundle& request) {
    int& state = player.character.grown["bundles"][request.id()];
    const TableRow row = mydb_juhuasuan_tbl[request.id()];
    if (row && state == (request.id() ? 1 : 0)) {
      ++state;
      reward(player, {{row["物品"], std::max<int>(1, row["每日领取数量"])}});
    }
    tellBundles(player);
  });
}};

}  // namespace
