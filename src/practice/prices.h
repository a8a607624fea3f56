// What things cost, and what other players pay for them.
#pragma once
#include <algorithm>

#include "practice/money.h"
#include "state/activities.h"
#include "state/activity_types.h"
#include "state/shop.h"

// Returns the ingots that other players pay for things at the hero's stall. This is less than shops charge, so that nobody can
// profit from buying and reselling. Things that shops sell for gold bring nothing.
inline std::int64_t paidAtStalls(int item, std::int64_t count) {
  constexpr int goldForAnIngot = 50;
  const bool soldForGold = std::ranges::any_of(
      ShopMall_tbl_index.all(item), [](const TableRow& goods) { return moneyOf(goods["货币类型|btPriceType"]) == gold; });
  return soldForGold ? 0 : mydb_item_base_tbl[item]["卖出价格|nSellPrice"].integer() * count / goldForAnIngot;
}

// Returns the row with the prices that an activity's page shows: the first entry of the first activity with such a page.
inline TableRow pricesOf(int pageType) {
  for (const TableRow activity : mydb_huodongzhu_tbl) {
    const std::vector<TableRow>& entries = entriesOf(activity.key());
    if (pageTypeOf(activity.key()) == pageType && !entries.empty()) return entries[0];
  }
  return {};
}
