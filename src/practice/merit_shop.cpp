/*
 * Sells goods for merit and keeps a daily count of what a character has bought. A request goes
 * through sell, and the counts are told afterwards even if it was refused, so the client's numbers
 * follow the stored ones.
 */
#include "state/merit_shop.h"

#include "practice/belongings.h"
#include "practice/player.h"
#include "practice/refusals.h"
#include "practice/today.h"
#include "proto/equipment.pb.h"

namespace {

Refusal sell(Player& player, const equipment::BuyForMerit& request) {
  const TableRow goods = mydb_zhenbaoge_tbl[request.goodsid()];
  const int limit = goods["兑换限制|daycount"], count = request.count();
  constexpr int atOnce = 999;
  if (!goods || count < 1 || count > atOnce) return Refusal::notForSale;
  int& bought = doneToday(player.character, "merit shop")[request.goodsid()];
  // A limit of 0 means there is none. With a limit of 5 and 3 already bought, 2 more pass and 3
  // are refused.
  if (limit > 0 && bought + count > limit) return Refusal::soldOut;
  const std::vector<Stack> things{{request.goodsid(), count * static_cast<int>(goods["兑换个数|daytime"])}};
  const Refusal refusal = charge(player, {{GRT_MERIT, count * static_cast<int>(goods["消耗量|costjf"])}}, 0, things);
  if (refusal != Refusal::none) return refusal;
  // Counted after the charge, so a refused purchase uses up none of the day's limit.
  bought += count;
  reward(player, things);
  return Refusal::none;
}

const Feature meritShop{[](Player& player) {
  const auto tell = [&player] {
    equipment::BoughtForMerit told;  // without any goods, it clears what the client has counted
    for (const auto& [goods, count] : doneToday(player.character, "merit shop"))
      if (goods > 0) (*told.mutable_today())[goods] = count;
    player.reply(told);
  };
  eachDay(player, tell);
  player.on<equipment::BuyForMerit>([&player, tell](const equipment::BuyForMerit& request) {
    refuse(player, sell(player, request));
    tell();
  });
}};

}  // namespace
