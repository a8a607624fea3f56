/*
 * Shows the mall, a page with four counters that share one list. Choosing a counter sets
 * `current`, which decides the goods, the kind of cell and the money line; later events refresh
 * the list or the money for that same counter. Three counters sell from one table, filtered by
 * currency and class, while the points counter has a table of its own, so its row keys must not be
 * mixed with the others. UI_shopMain opens the page, but sends two tab values to the treasure hunt
 * instead.
 */
#include <algorithm>

#include "base/screen.h"
#include "screens/kit/item_icon.h"
#include "screens/kit/scroll_arrows.h"
#include "screens/shop.h"
#include "state/features.h"
#include "state/function_gate.h"
#include "state/resources.h"
#include "state/shop.h"
#include "state/treasure_hunt.h"
#include "world/roles.h"

namespace {

struct Counter {
  int tab;
  Tag button, caption;
  std::string_view name;
  int priceType;  // the currency; 0: ingots and gold
};
// The first entry is also the fallback for an unknown tab. The points counter has priceType 0 too,
// but fill and writeMoney test its tab before they look at that field.
constexpr Counter counters[] = {{mall, "mall", "mall text", "商城", 0},
                                {honourGoods, "honour", "honour text", "荣誉商城", priceInHonour},
                                {pointsMall, "points", "points text", "积分商城", 0},
                                {villaGoods, "villa", "villa text", "山庄商店", priceInVillaPoints}};

class GoodsCell : public Row<int> {
 public:
  GoodsCell() : Row("商品") {
    onTap("buy", [this] { buyAtOnce(entry()); });
  }
  void draw(const int& goodsId) override {
    const TableRow row = mydb_shopmall_tbl[goodsId];
    const int itemId = row["物品ID|nItemID"];
    iconIn(widget("icon")).setItemData(itemId);
    write("name", markup(22, itemColour(itemId), itemName(itemId)));
    picture("currency", moneyPicture(row["货币类型|btPriceType"]));
    write("price", returnNumerStr(row["商品现价|nCurrCost"]));
    const auto limit = ShopInfo->goodList.find(goodsId);
    // Goods count as unlimited if ShopInfo has no entry for them or if their maximum is -1.
    const bool limited = limit != ShopInfo->goodList.end() && limit->second.nClientAllTimes != -1;
    if (!limited) return write("limit", "");
    const int bought = limit->second.nStock, most = limit->second.nClientAllTimes;
    // With a maximum of 5, three bought show as 3/5, and five as sold out.
    write("limit", bought < most ? "限购 " + std::to_string(bought) + "/" + std::to_string(most) : "已售罄");
  }
};

// An item that costs points of treasure hunts. Some have a daily limit.
class PointsCell : public Row<int> {
 public:
  PointsCell() : Row("商品") {
    onTap("buy", [this] {
      // At least 1, because the next line divides by it.
      const std::int64_t price = std::max<std::int64_t>(1, mydb_xunbaojifenshop_tbl[entry()]["消耗积分"]);
      const std::int64_t affordable = heldOf(huntingPoints) / price;
      // With a price of 100, 250 points held and 5 left for today, the smaller of 2 and 5 is
      // passed.
      PushUI(UI_ItemGet(entry(), static_cast<int>(std::min<std::int64_t>(affordable, left())), left()));
    });
    picture("currency", "res/UIEditor/Ostrel/shop/icon12.png");
  }
  void draw(const int& goods) override {
    const TableRow row = mydb_xunbaojifenshop_tbl[goods];
    const int item = row["物品ID"];
    iconIn(widget("icon")).setItemData(item);
    write("name", markup(22, itemColour(item), itemName(item)));
    write("price", row["消耗积分"] + "积分");
    // The limit is tested for 0 first, so that the 1000 from left() is not shown as a remaining
    // number.
    write("limit", !row["每日次数"] ? "" : left() ? "今日剩余 " + std::to_string(left()) : "今日已兑完");
  }

 private:
  int left() const {
    constexpr int unlimited = 1000;
    const int limit = mydb_xunbaojifenshop_tbl[entry()]["每日次数"];
    // A limit of 5 with 2 exchanged leaves 3, and a count beyond the limit leaves 0. A limit of 0
    // means that there is none.
    return limit ? std::max(0, limit - (*pointsExchanged)[entry()]) : unlimited;
  }
};

std::vector<int> goodsForPoints() {
  std::vector<int> goods;
  for (const TableRow row : mydb_xunbaojifenshop_tbl) goods.push_back(row.key());
  return goods;
}

class shopMain : public Page {
 public:
  shopMain(int first, int wantedItem) : Page("商城") {
    hideHud();
    onTap("close", Sound::close, [this] { close(); });
    onTap("recharge", [] { PushUI(UI_payMain()); });
    onTap("hunt", [this] {
      // The mall closes after the hunt has opened. If the function does not open, the player stays
      // here.
      if (!FunctionOpen.OpenPanelByFunctionId(features::treasureHunt)) return;
      close();
    });
    // The handler may keep a reference to the counter, since the array lives as long as the
    // program.
    for (const Counter& counter : counters) onTap(counter.button, [this, &counter] { choose(counter); });
    for (Event<>* change : {&heroChanged, &itemsChanged}) listen(*change, [this] { writeMoney(); });
    for (Event<>* change : {&shopChanged, &pointsExchangedTold}) listen(*change, [this] { fill(true); });
    const auto wanted = std::ranges::find(counters, first, &Counter::tab);
    // This has to come before goodsHere below, which filters by `current`.
    choose(wanted == std::end(counters) ? counters[0] : *wanted);
    // The list holds row keys while wantedItem is an item id, so each key is looked up in the
    // table first.
    const auto sells = [wantedItem](int goods) { return mydb_shopmall_tbl[goods]["物品ID|nItemID"] == wantedItem; };
    if (const std::vector<int> goods = goodsHere(); wantedItem && current->tab != pointsMall)
      list("goods")->toRow(static_cast<int>(std::ranges::find_if(goods, sells) - goods.begin()));
    showScrollArrows(*this, "goods");
  }

 private:
  void choose(const Counter& counter) {
    // Has to be set first, as the tabs, the money line and the list are all drawn from it.
    current = &counter;
    for (const Counter& each : counters) {
      widget<Image>(each.button)->wear(&each == current ? "tab.on" : "tab.off");
      write(each.caption, markup(22, &each == current ? COLOR_RICH::Yellow : COLOR_RICH::White, each.name));
    }
    writeMoney();
    fill(false);
  }

  void fill(bool keepPlace) {
    if (current->tab == pointsMall) return fillWith<PointsCell>(goodsForPoints(), keepPlace);
    fillWith<GoodsCell>(goodsHere(), keepPlace);
  }
  std::vector<int> goodsHere() const {
    const int job = PlayerPool.getHero()->job;
    constexpr int anyJob = 3;
    std::vector<int> goods;
    for (const TableRow row : mydb_shopmall_tbl) {
      const int priceType = row["货币类型|btPriceType"], wanted = row["职业限定"];
      // A counter with a currency of its own takes exact matches. With priceType 0, it takes the
      // currencies numbered up to priceInIngots.
      const bool here = current->priceType ? priceType == current->priceType : priceType <= priceInIngots;
      if (here && (wanted == anyJob || wanted == job)) goods.push_back(row.key());
    }
    return goods;
  }

  template <class Cell>
  void fillWith(const std::vector<int>& goods, bool keepPlace) {
    showIf(goods.empty(), "nothing");
    // Refreshing after an event keeps the player's place in the list, while a newly chosen counter
    // starts afresh.
    if (keepPlace) list("goods").renew<Cell>(goods, {.gap = 12, .perLine = 3});
    else list("goods").show<Cell>(goods, {.gap = 12, .perLine = 3});
  }

  void writeMoney() {
    const auto hero = PlayerPool.getHero();
    write("ingots", std::to_string(hero->dwZhuGold));
    write("gold", returnNumerStr(static_cast<double>(hero->dwGold)));
    // 0 means that the ingots and gold written above are enough, and leaves the third text empty.
    const int money = current->tab == pointsMall ? huntingPoints : current->priceType ? moneyOf(current->priceType) : 0;
    write("money", money ? itemName(money) + "：" + std::to_string(heldOf(money)) : "");
  }

  // Points to a valid counter from the start, so it needs no test for null.
  const Counter* current = counters;
};

Slot<shopMain> page{[] { return UI_shopMain(mall); }};

const FunctionOpener theMall{features::shoppingMall, [] { return UI_shopMain(mall); }},
    forPoints{features::pointsMall, [] { return UI_shopMain(pointsMall); }};

}  // namespace

NodeRef UI_shopMain(int tab, int item) {
  return tab == treasureHunt || tab == treasureHuntToo ? UI_TreasureHunt() : page.open(tab, item);
}
