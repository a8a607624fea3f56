/*
 * Turns items into others by a table row keyed by the base id of the source item. Both requests
 * end in synthesise(): one names a single stack, whose base id is looked up first, the other a
 * base id and a count. Costs are charged for the whole batch before chance decides how many
 * products come out.
 */
#include "state/compound.h"

#include <algorithm>
#include <climits>

#include "base/random.h"
#include "practice/belongings.h"
#include "practice/money.h"
#include "practice/player.h"
#include "proto/shop.pb.h"
#include "state/amounts.h"

namespace {

Refusal synthesise(Player& player, int source, int times) {
  const TableRow row = mydb_item_synthesis_tbl[source];
  if (!row || times < 1 || times > 999) return Refusal::notPossible;
  const auto inAllOf = [times](int each) { return static_cast<int>(std::min<std::int64_t>(inAll(each, times), INT_MAX)); };
  std::vector<Stack> costs{{source, inAllOf(row["合成数量|m_unSrcItemNum"])}};
  if (const int price = row["手续元宝|m_unCostYB"]) costs.push_back({ingots, inAllOf(price)});
  const int product = row["获取道具ID|m_unDestItemID"];
  const Refusal refusal = charge(player, costs, inAll(row["手续铜钱|m_unCostMoney"], times), {{product, times}});
  if (refusal != Refusal::none) return refusal;
  // Each attempt rolls on its own. With a probability of 60, a roll of 60 succeeds and 61 fails.
  // The costs stay paid even if nothing is made.
  int made = 0;
  for (int i = 0; i < times; ++i) made += randomNumber(1, 100) <= row["成功率|m_unSuccessProbability"];
  if (made) reward(player, {{product, made}});
  return Refusal::none;
}

const Feature synthesis{[](Player& player) {
  player.on<shop::Synthesise>([&player](const shop::Synthesise& request) {
    const auto stack = player.character.items.find(request.i64itemid());
    return stack == player.character.items.end() ? Refusal::notThere : synthesise(player, stack->second.dwBaseID, 1);
  });
  player.on<shop::SynthesiseMany>(
      [&player](const auto& request) { return synthesise(player, request.dwbaseid(), request.count()); });
}};

}  // namespace
