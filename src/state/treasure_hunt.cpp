/*
 * Sends hunts and exchanges of points to the server, and turns its messages into state and events.
 * Sending changes nothing here; the outcome comes with a later message.
 */
#include "state/treasure_hunt.h"

#include <algorithm>

#include "base/messages.h"
#include "proto/lottery.pb.h"
#include "proto/shop.pb.h"
#include "state/amounts.h"

namespace {

const On<shop::HuntDiscount> discountTold{[](const shop::HuntDiscount& told) {
  constexpr int full = 10;
  // Zero or less means the full price, as does more than 10. At 8 tenths, 10 hunts cost 2 * 10 * 8
  // = 160 ingots instead of 200.
  treasureHuntInfo->discount = told.tenths() > 0 ? std::min(told.tenths(), full) : full;
  treasureHuntChanged();
}};

const On<shop::Treasures> found{[](const shop::Treasures& told) {
  std::vector<ChestItem> items;
  for (const shop::Treasures::Stack& stack : told.stacks()) items.push_back({stack.item(), std::max(countOf(stack.count()), 1)});
  treasuresFound(items);
}};

const On<lottery::TreasureExchanges> exchangesTold{[](const lottery::TreasureExchanges& told) {
  *pointsExchanged = {told.times().begin(), told.times().end()};
  pointsExchangedTold();
}};

}  // namespace

void huntTreasures(int times) {
  shop::Hunt hunt;
  hunt.set_times(times);
  send(hunt);
}

void send_msg_2_128(int row, int count) {
  lottery::stQueryTreasureCov exchange;
  exchange.set_index(row);
  exchange.set_ctime(count);
  send(exchange);
}
