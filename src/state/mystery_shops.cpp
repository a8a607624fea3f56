/*
 * Keeps the goods of each shop as the server last told them, and sends the requests to query,
 * refresh and buy. Refreshing and buying fill their requests from these stored goods, so a shop
 * should have been queried before.
 */
#include "state/mystery_shops.h"

#include <algorithm>

#include "base/messages.h"
#include "proto/festivals.pb.h"

namespace {

const On<festivals::MysteryShop> told{[](const festivals::MysteryShop& told) {
  MysteryShop shop{.time = told.time()};
  for (const auto& goods : told.infos())
    if (goods.cell()) shop.infos.push_back({goods.cell(), goods.itemid(), goods.count(), goods.times(), told.type()});
  // Cells numbered 0 were left out above, and the rest are put in order, whatever order they came
  // in.
  std::ranges::sort(shop.infos, {}, &MysteryShop::Goods::cell);
  (*MysteryShops)[told.type()] = std::move(shop);
  mysteryShopChanged(told.type());
}};

}  // namespace

int mysteryShopOf(int mainId) {
  for (const TableRow row : mydb_mystershopsetup_tbl)
    if (row["mainId"] == mainId) return row.key();
  return 0;
}

void send_msg_2_130(int shop) {
  festivals::QueryMysteryShop request;
  request.set_type(shop);
  send(request);
}
Sent send_msg_2_131(int shop) {
  festivals::RefreshMysteryShop request;
  request.set_type(shop);
  request.set_time((*MysteryShops)[shop].time);
  return send(request);
}
void send_msg_2_132(int cell, int shop) {
  festivals::BuyFromMysteryShop request;
  request.set_cell(cell);
  request.set_type(shop);
  const std::vector<MysteryShop::Goods>& shelf = (*MysteryShops)[shop].infos;
  // Names the item and count that the player sees in this cell. If the cell isn't known, the
  // request goes out without them.
  if (const auto goods = std::ranges::find(shelf, cell, &MysteryShop::Goods::cell); goods != shelf.end()) {
    request.set_itemid(goods->itemid);
    request.set_count(goods->count);
  }
  send(request);
}
