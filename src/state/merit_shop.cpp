/*
 * Sends purchases and counts them by goods, but only as the server tells them.
 */
#include "state/merit_shop.h"

#include "base/messages.h"
#include "proto/equipment.pb.h"

namespace {

const On<equipment::BoughtForMerit> told{[](const equipment::BoughtForMerit& told) {
  // A message that isn't empty overwrites just the goods it names; the others keep their counts.
  if (told.today().empty()) MeritShopInfo->boughtToday.clear();  // a new day
  for (const auto& [goods, count] : told.today()) MeritShopInfo->boughtToday[goods] = count;
  meritShopChanged();
}};

}  // namespace

void SendMsg_3_61(int goodsId, int consumption, int count) {
  equipment::BuyForMerit buy;
  buy.set_goodsid(goodsId);
  buy.set_consumption(consumption);
  buy.set_count(count);
  send(buy);
}
