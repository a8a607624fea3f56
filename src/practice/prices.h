// What things cost, and what others pay for them.
#pragma once
#include <algorithm>

#include "practice/money.h"
#include "state/activities.h"
#include "state/activity_types.h"
#include "state/shop.h"

// In ingots, for things at the hero's stall. Shops take more for them, so nobody lives on buying and selling; and for what they sell
// for gold, nobody pays ingots.
inline std::int64_t paidAtStalls(int item, std::int64_t count) {
  constexpr int goldForAnIngot = 50;
  const bool soldForGold = std::ranges::any_of(
      ShopMall_tbl_index.all(item), [](const TableRow& goods) { return moneyOf(goods["货币类型|btPriceType"]) == gold; });
  return soldForGold ? 0 : mydb_item_base_tbl[item]["卖出价格|nSellPrice"].integer() * count / goldForAnIngot;
}

// What an activity's screen says that its draws cost: the first entry of the first activity with such a page.
inline TableRow pricesOf(int pageType) {
  for (const TableRow activity : mydb_huodongzhu_tbl) {
    const std::vector<TableRow>& entries = entriesOf(activity.key());
    if (pageTypeOf(activity.key()) == pageType && !entries.empty()) return entries[0];
  }
  return {};
}
