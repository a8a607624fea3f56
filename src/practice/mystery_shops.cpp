// Shops with changing goods, and bundles.
#include "state/mystery_shops.h"

#include <algorithm>
#include <map>
#include <set>

#include "base/random.h"
#include "practice/anniversary.h"
#include "practice/belongings.h"
#include "practice/money.h"
#include "practice/player.h"
#include "practice/today.h"
#include "proto/festivals.pb.h"
#include "state/merge.h"

namespace {

constexpr int forPoints = 3;
// In seconds, so goods stay for 7200.
constexpr double lasting = 2 * 60 * 60;

// Goods and purchase counts are kept in the character's `grown` maps; only `seen` belongs to this
// object. A shelf is filled when tell finds its time over or when a refresh has been paid for.
class Shops {
 public:
  explicit Shops(Player& player) : player(player) {}

  void tell(int type) {
    // Stops here for an unknown type, before a shelf is filled for it.
    if (!mydb_mystershopsetup_tbl.has(type)) return;
    if (isOver(type)) fill(type);
    festivals::MysteryShop told;
    told.set_type(type);
    told.set_time(asMoment(shelf(type)[changes]));
    for (const auto& [cell, row] : shelf(type)) {
      if (cell == changes) continue;
      auto& goods = *told.add_infos();
      goods.set_cell(cell);
      goods.set_itemid(mydb_mystershop_tbl[row]["物品ID"]);
      goods.set_count(mydb_mystershop_tbl[row]["数量"]);
      goods.set_times(bought(type)[cell]);
    }
    seen.insert(type);
    player.reply(told);
  }
  // Once the time of a shop's goods is up, tells the new ones, if the player has looked at the shop.
  void pass() {
    // tell puts the type into `seen` again, which changes nothing in the set, so the loop can go
    // on.
    for (const int type : seen)
      if (isOver(type)) tell(type);
  }

  // `read` is the time that came with the goods the client shows. If it no longer matches, the
  // goods have changed since, so the player gets the new list instead of paying to replace goods
  // he hasn't seen.
  Refusal refresh(int type, std::int64_t read) {
    if (isOver(type) || asMoment(shelf(type)[changes]) != read) {
      tell(type);
      return Refusal::notForSale;
    }
    // Has to be worked out before fill, which clears the counts that isBoughtOut reads.
    const int price = isBoughtOut(type) ? 0 : int(mydb_mystershopsetup_tbl[type]["商品刷新价格"]);
    if (const Refusal refusal = charge(player, {{ingots, price}}); refusal != Refusal::none) return refusal;
    fill(type);
    tell(type);
    return Refusal::none;
  }

  Refusal buy(const festivals::BuyFromMysteryShop& request) {
    const int type = request.type(), cell = request.cell();
    const auto goods = shelf(type).find(cell);
    // Cell 0 holds a time and not a row, so it must not be looked up as goods.
    if (cell == changes || goods == shelf(type).end()) return Refusal::notForSale;
    const TableRow row = mydb_mystershop_tbl[goods->second];
    // After a refill the same cell can hold other goods. The client therefore names the item and
    // number it means, and a mismatch sells nothing.
    if (row["物品ID"] != request.itemid() || row["数量"] != request.count()) return Refusal::notForSale;
    if (bought(type)[cell] >= limitOf(row)) return Refusal::soldOut;
    const std::vector<Stack> things{{row["物品ID"], row["数量"]}};
    std::vector<Stack> price;
    // A row with a gold price is sold for gold, and otherwise for ingots. In the shop for points
    // the list stays empty.
    if (type != forPoints) price.push_back(row["金币"] ? Stack{gold, row["金币"]} : Stack{ingots, row["元宝"]});
    Refusal refusal = charge(player, price, 0, things);
    // Points are taken only once charge has agreed, so its refusal costs none.
    if (refusal == Refusal::none && type == forPoints) refusal = takePoints(player, row["积分"]);
    if (refusal != Refusal::none) return refusal;
    ++bought(type)[cell];
    reward(player, things);
    tell(type);
    return Refusal::none;
  }

 private:
  // A row with 0 here can still be bought once.
  static int limitOf(const TableRow& row) { return std::max<int>(1, row["次数"]); }
  // Whether everything is sold out. New goods are then free.
  bool isBoughtOut(int type) {
    // The entry with the time passes as sold out, or it would block the result. The shop for
    // points never counts as bought out, so its refresh always has the price from the table.
    return type != forPoints && std::ranges::all_of(shelf(type), [&](const auto& goods) {
             return goods.first == changes || bought(type)[goods.first] >= limitOf(mydb_mystershop_tbl[goods.second]);
           });
  }

  void fill(int type) {
    std::vector<int> all;
    for (const TableRow row : mydb_mystershop_tbl)
      if (row["类型"] == type) all.push_back(row.key());
    // Shuffles from the end: the last of the first i rows changes places with a random one among
    // them, possibly itself. The first places of the result are then a random choice without
    // repeats.
    for (std::size_t i = all.size(); i > 1; --i) std::swap(all[i - 1], all[randomNumber(0, static_cast<int>(i) - 1)]);
    const std::size_t places = type == forPoints ? 4 : 8;
    // Counts go by cell, not by goods, so old ones would use up the limits of whatever comes into
    // the same cells.
    bought(type).clear();
    // The assignment also drops the old cells, which matters when there are fewer new goods than
    // before.
    shelf(type) = {{changes, static_cast<std::uint32_t>(systemTime() + lasting)}};
    // Cells start at 1 because key 0 is the time. With only 5 rows for 8 places, cells 1 to 5 are
    // filled.
    for (std::size_t i = 0; i < std::min(places, all.size()); ++i) shelf(type)[static_cast<int>(i) + 1] = all[i];
  }

  bool isOver(int type) {
    const double left = asMoment(shelf(type)[changes]) - systemTime();
    return left <= 0 || left > lasting;  // too much is left if the device's clock was ahead
  }

  Player& player;
  static constexpr int changes = 0;
  // The rows of the goods by cell, from 1, and how often each was bought. The key `changes` is for the time when new goods come.
  std::map<int, int>& shelf(int type) { return player.character.grown["shelf " + std::to_string(type)]; }
  std::map<int, int>& bought(int type) { return player.character.grown["bought from shelf " + std::to_string(type)]; }
  std::set<int> seen;
};

const Feature mysteryShops{[](Player& player) {
  // The handlers and the timer share this one object and keep it alive by their copies of the
  // pointer.
  const auto shops = std::make_shared<Shops>(player);
  player.on<festivals::QueryMysteryShop>([=](const auto& request) { shops->tell(request.type()); });
  player.on<festivals::RefreshMysteryShop>([=](const auto& request) { return shops->refresh(request.type(), request.time()); });
  player.on<festivals::BuyFromMysteryShop>([=](const auto& request) { return shops->buy(request); });
  player.every(1, [=] { shops->pass(); });
}};

// By row: 1 for a bundle that has been bought. Row 0 is the bonus for having all of them; 1: claimed.
std::map<int, int>& bundlesOf(Player& player) { return player.character.grown["bundles"]; }
std::map<int, int>& bundlesToday(Player& player) { return doneToday(player.character, "bundles"); }  // 1: claimed

void tellBundles(Player& player) {
  std::map<int, int>&bundles = bundlesOf(player), &today = bundlesToday(player);
  festivals::Bundles told;
  std::uint32_t bought = 0, claimed = 0;
  bool all = true;
  for (const TableRow row : mydb_juhuasuan_tbl) {
    const int id = row.key();
    if (id < 1 || id > 30) continue;  // the masks hold no others
    bought |= std::uint32_t(bundles[id] > 0) << id;
    claimed |= std::uint32_t(today[id] > 0) << id;
    all &= bundles[id] > 0;
  }
  // Bit 0 says that all are bought, bits 1 to 30 stand for the bundles, and bit 31 for the claimed
  // bonus. With only bundles 1 and 3 bought the mask is 2 + 8 = 10.
  told.set_buylog(bought | std::uint32_t(all) | std::uint32_t(bundles[0]) << 31);
  told.set_daylog(claimed);
  player.reply(told);
}

const Feature bundleSeller{[](Player& player) {
  eachDay(player, [&player] { tellBundles(player); });
  player.on<festivals::QueryBundles>([&player](const auto&) { tellBundles(player); });
  player.on<festivals::BuyBundle>([&player](const festivals::BuyBundle& request) {
    Refusal refusal = Refusal::none;
    for (const TableRow row : mydb_juhuasuan_tbl) {
      const int id = row.key();
      // An id of 0 in the request means all bundles that haven't been bought yet. Row 0 is
      // skipped, as it is the bonus and not for sale.
      if (!id || bundlesOf(player)[id] || (request.id() && request.id() != id)) continue;
      const std::vector<Stack> things{{row["物品"], row["第一次购买数量"]}};
      refusal = charge(player, {{ingots, row["价格"]}}, 0, things);
      // Each bundle is charged by itself, so those bought before the refusal stay bought. That is
      // why the state is told below in either case.
      if (refusal != Refusal::none) break;
      bundlesOf(player)[id] = 1;
      reward(player, things);
    }
    tellBundles(player);
    return refusal;
  });
  player.on<festivals::ClaimBundle>([&player](const festivals::ClaimBundle& request) {
    const TableRow row = mydb_juhuasuan_tbl[request.id()];
    if (!row || (request.id() && !bundlesOf(player)[request.id()])) return Refusal::notPossible;
    // The bonus is marked in the lasting map and can be had once; a bundle's gift is marked in the
    // map for today.
    int& claimed = request.id() ? bundlesToday(player)[request.id()] : bundlesOf(player)[0];
    // Tests and marks in one step, so a second claim finds the 1 and gets nothing.
    if (std::exchange(claimed, 1)) return Refusal::alreadyHad;
    reward(player, {{row["物品"], std::max<int>(1, row["每日领取数量"])}});
    tellBundles(player);
    return Refusal::none;
  });
}};

}  // namespace
