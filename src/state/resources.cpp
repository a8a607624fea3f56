#include "state/resources.h"

#include <algorithm>
#include <map>
#include <set>
#include <utility>

#include "base/messages.h"
#include "base/per_login.h"
#include "proto/equipment.pb.h"
#include "state/amounts.h"
#include "state/gains.h"
#include "state/items.h"
#include "world/roles.h"

namespace {

PerLogin<std::map<int, std::int64_t>> resources;
PerLogin<bool> known;  // whether the server has told the resources, of which a new hero has none

const On<equipment::Resources> told{[](const equipment::Resources& told) {
  const bool first = !std::exchange(*known, true);  // what the hero has at the login isn't a gain
  std::map<int, std::int64_t> changes;
  for (const auto& [item, amount] : told.held())
    changes[item] = amountTold(amount) - std::exchange((*resources)[item], amountTold(amount));
  itemsChanged();
  if (!first) tellItemCounts(changes);
}};

}  // namespace

std::int64_t heldOf(int itemId) {
  if (itemId == GRT_GOLD) return PlayerPool.getHero()->dwGold;
  if (itemId == GRT_YB) return PlayerPool.getHero()->dwZhuGold;
  if (itemId == GRT_EXP) return PlayerPool.getHero()->i64NowExp;
  // Doesn't depend on the item table, since some resources have no row there.
  if (const auto told = resources->find(itemId); told != resources->end()) return told->second;
  return PackageInfo.getBagItemNumNotInBaiTanWithoutTimeOut(itemId);
}

std::int64_t heldOf(const Cost& cost) {
  std::set<int> kinds{cost.others.begin(), cost.others.end()};  // a table may name the same item for several classes
  kinds.insert(cost.item);
  std::int64_t held = 0;
  for (const int item : kinds) held += heldOf(item);
  return held;
}
bool covered(const Cost& cost) { return heldOf(cost) >= cost.needed; }
bool covered(const std::vector<Cost>& costs) {
  return std::ranges::all_of(costs, [](const Cost& cost) { return covered(cost); });
}
