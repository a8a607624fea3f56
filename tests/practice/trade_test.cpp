// Players can't earn money by trading: whatever they buy for gold or ingots brings back less, in whichever way they sell it.
#include <array>
#include <cmath>
#include <cstdlib>
#include <limits>
#include <map>

#include "base/tables.h"
#include "client.h"
#include "player.h"
#include "practice/belongings.h"
#include "practice/money.h"
#include "practice/prices.h"
#include "practice/reward_lists.h"
#include "proto/activities.pb.h"
#include "proto/equipment.pb.h"
#include "proto/shop.pb.h"
#include "state/decomposition.h"
#include "state/items.h"
#include "state/shop.h"
#include "state/stalls.h"
#include "state/synthesis.h"

namespace {

using Holdings = std::map<int, double>;  // by item; gold and ingots are items, too

class Trade : public Client {
 protected:
  Trade() {
    enterPracticeWorld();
    std::erase_if(player->character.items, [](const auto& item) { return item.second.btLocation == LocationType::BAG; });
    give(player->character, {ingots, 10'000'000});
    // Gold is worth as much as the best thing that it buys. If there were a way to turn ingots into more ingots, this would never
    // end.
    constexpr int steps = 10;
    for (int step = 0; step < steps && bestGain() > 1; ++step) ingotsForGold *= 1.0001 * bestGain();
  }
  // Returns the highest value of any item as a share of its price.
  double bestGain() {
    worths.clear();
    findPrices();
    double best = 0;
    for (const auto& [item, price] : prices) best = std::max(best, worthOf(item) / price);
    return best;
  }

  // The value of an item in ingots. Other kinds of money are worth nothing, because they buy nothing that brings ingots or gold.
  double worthOf(int item) {
    if (item == ingots) return 1;
    if (item == gold) return ingotsForGold;
    if (const auto known = worths.find(item); known != worths.end()) return known->second;
    double worth = worths[item] = 0;  // an item that can be turned into itself gains no value by that
    const TableRow row = mydb_item_base_tbl[item];
    const ItemRecord one{.dwBaseID = item, .dwCount = 1};
    const auto canBecome = [&worth](double other) { worth = std::max(worth, other); };
    if (isForStalls(one)) canBecome(atStalls(item));
    if (row["是否禁止出售|bCanSale"] == 1) canBecome(row["卖出价格|nSellPrice"].number() * ingotsForGold);
    if (decomposeKind(one) != DecomposeKind::none) {
      constexpr double chance = 0.4;
      double materials = 0;
      for (const auto& [material, count] : calculateDecomposeEarnings({one}))
        materials += worthOf(material) * (count < 0 ? -count * chance : count);
      canBecome(materials);
    }
    for (const Stack& choice : stacksOf(mydb_optionsbox_tbl[item]["道具奖励_战"]))
      canBecome(worthOf(choice.item) * double(choice.count));
    if (itemType(item) == ITEM_TYPE_TREASURE) canBecome(contentOf(item));
    return worths[item] = worth;
  }
  double worthOf(const Holdings& holdings) {
    double sum = 0;
    for (const auto& [item, count] : holdings)
      if (count) sum += count * worthOf(item);
    return sum;
  }

  // Returns what an action adds to the player's items and money, and what it takes.
  template <class Action>
  static Holdings changeBy(Action act) {
    Holdings change;
    const auto count = [&change](int sign) {
      change[gold] += sign * double(player->character.gold);
      change[ingots] += sign * double(player->character.ingots);
      for (const auto& [id, item] : player->character.items) change[item.dwBaseID] += sign * item.dwCount;
      for (const auto& [item, held] : player->character.resources) change[item] += sign * double(held);
    };
    count(-1);
    act();
    pass(0.05f);
    count(1);
    return change;
  }

  std::map<int, double> prices;  // the lowest price of each item that can be bought, in ingots
  double priceOf(int item) {
    if (item == ingots || item == gold) return worthOf(item);
    const auto known = prices.find(item);
    return known == prices.end() ? std::numeric_limits<double>::infinity() : known->second;
  }

 private:
  static double atStalls(int item) {
    constexpr int many = 1000;
    return double(paidAtStalls(item, many)) / many;
  }

  double contentOf(int chest) {
    constexpr int opened = 30;
    const auto known = contents.find(chest);
    if (known != contents.end()) return worthOf(known->second) / opened;
    const Holdings& content = contents[chest] = changeBy([chest] {
      give(player->character, {chest, opened});
      for (const auto& [id, item] : player->character.items) {
        if (item.dwBaseID != chest) continue;
        equipment::UseItem use;
        use.set_i64itemid(id);
        use.set_count(opened);
        return void(send(use));
      }
    });
    std::erase_if(player->character.items, [](const auto& item) { return item.second.btLocation == LocationType::BAG; });
    return worthOf(content) / opened;
  }

  void offer(int item, double count, double price) {
    if (price <= 0 || count <= 0) return;
    const auto [known, isNew] = prices.try_emplace(item, price / count);
    known->second = std::min(known->second, price / count);
  }

  void findPrices() {
    prices.clear();
    for (const TableRow goods : mydb_shopmall_tbl) {
      const int money = moneyOf(goods["货币类型|btPriceType"]);
      if (money == gold || money == ingots)
        offer(goods["物品ID|nItemID"], 1, goods["商品现价|nCurrCost"].number() * worthOf(money));
    }
    for (const TableRow goods : Table("mystershop"))
      offer(goods["物品ID"], goods["数量"].number(), goods["元宝"].number() + goods["金币"].number() * ingotsForGold);
    for (const TableRow pack : Table("juhuasuan"))  // gifts of later days aren't counted, because they reward logging in
      offer(pack["物品"], pack["第一次购买数量"].number(), pack["价格"].number());
    for (int steps = 0; steps < 5; ++steps) {  // products of recipes can be materials of other recipes
      for (const Recipe& recipe : allRecipes()) {
        double costs = recipe.extra() ? priceOf(recipe.extra()->item) * double(recipe.extra()->needed) : 0;
        for (const Material& material : recipe.materials()) {
          double least = std::numeric_limits<double>::infinity();
          for (const int kind : material.kinds) least = std::min(least, priceOf(kind));
          costs += least * material.count;
        }
        if (std::isfinite(costs)) offer(recipe.product(), recipe.productCount(), costs);
      }
      for (const TableRow row : Table("item_synthesis")) {
        const double costs = priceOf(row.key()) * row["合成数量|m_unSrcItemNum"].number() + row["手续元宝|m_unCostYB"].number() +
                             row["手续铜钱|m_unCostMoney"].number() * ingotsForGold;
        if (std::isfinite(costs))
          offer(row["获取道具ID|m_unDestItemID"], row["成功率|m_unSuccessProbability"].number() / 100, costs);
      }
    }
  }
  double ingotsForGold = 1e-6;  // the value of gold; raised in the constructor
  std::map<int, Holdings> contents;
  std::map<int, double> worths;
};

TEST_F(Trade, NothingBringsBackWhatShopsTakeForIt) {
  EXPECT_GT(prices.size(), 30u);
  for (const auto& [item, price] : prices) EXPECT_LE(worthOf(item), price) << itemName(item);
}

TEST_F(Trade, NorWhatOthersTakeAtTheirStalls) {
  askForStalls();
  pass(0.2f);
  ASSERT_TRUE(GetBaiTanGroupData());
  ASSERT_FALSE(GetBaiTanGroupData()->otherinfos.empty());
  for (const StallRecord::Stall& stall : GetBaiTanGroupData()->otherinfos)
    for (const StallGoods& good : stall.items)
      EXPECT_LE(worthOf(good.item.dwBaseID) * good.item.dwCount, good.costyb) << itemName(good.item.dwBaseID);
}

TEST_F(Trade, NorWhatActivitiesSell) {
  // Only the server knows which column is the price. If all numbers are higher than the value of the entry, the entry needn't be
  // bought to find out.
  const auto isSurelyDear = [this](const TableRow& entry) {
    double brings = 0;
    for (const Stack& stack : stacksOf(entry["奖励物品|awardItem"], ":")) brings += worthOf(stack.item) * double(stack.count);
    const bool bringsMore = entry["文字2|text2"].text().find(':') != std::string_view::npos;
    return !bringsMore &&
           std::ranges::all_of(std::array{"关键字1|key1", "关键字2|key2", "关键字3|key3"}, [&](const char* column) {
             return !entry[column] ||
                    std::atof(std::string(entry[column].text()).c_str()) > brings;  // some columns contain words
           });
  };
  int purchases = 0;
  for (const TableRow entry : mydb_huodongzi_tbl) {
    if (isSurelyDear(entry)) continue;
    const Holdings change = changeBy([&entry] {
      activities::ActivityClaim claim;
      claim.set_mainid(entry["主条目|mainId"]);
      claim.set_subid(entry["子条目|subId"]);
      send(claim);
    });
    const bool paysOtherwise = std::ranges::any_of(change, [this](const auto& thing) {
      const auto& [item, count] = thing;
      return count < 0 && item != ingots && item != gold && !prices.contains(item);
    });
    if (paysOtherwise || (change.at(ingots) >= 0 && change.at(gold) >= 0)) continue;
    ++purchases;
    EXPECT_LE(worthOf(change), 0) << entry.key();
  }
  EXPECT_GT(purchases, 0);
}

TEST_F(Trade, NorWhatActivitiesExchange) {
  int exchanges = 0;
  for (const TableRow entry : mydb_huodongzi_tbl) {
    if (!entry["所需物品|needItem"]) continue;
    double costs = 0, brings = 0;
    for (const auto& [item, count] : exchangeCosts(entry)) costs += double(count) * priceOf(item);
    for (const Stack& stack : stacksOf(entry["奖励物品|awardItem"], ":")) brings += double(stack.count) * worthOf(stack.item);
    exchanges += std::isfinite(costs);
    EXPECT_LE(brings, costs) << entry.key();
  }
  EXPECT_GT(exchanges, 3);
}

TEST_F(Trade, NorWhatTreasureHuntsFind) {
  constexpr int hunts = 40;
  const Holdings change = changeBy([] {
    for (int i = 0; i < hunts; ++i) {
      shop::Hunt hunt;
      hunt.set_times(50);
      send(hunt);
      pass(0.05f);
    }
  });
  EXPECT_LT(change.at(ingots), 0);
  EXPECT_LT(worthOf(change), 0);
}

}  // namespace
