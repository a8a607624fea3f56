/*
 * Melts items into essence, refines a piece's extra attribute and fuses materials into new items.
 * Each action checks the request first, then charges, and changes or rewards only after the charge
 * has succeeded, so a refusal costs nothing. Melting also heats the furnace: the moment at which
 * it will be cool is kept among the furnace's levels and limits further melting. Melting reports
 * its refusals through `tellGrown`, while refining and fusing return them.
 */
#include "state/furnace.h"

#include <algorithm>

#include "base/globals.h"
#include "base/random.h"
#include "practice/belongings.h"
#include "practice/growing.h"
#include "proto/dungeons.pb.h"
#include "proto/equipment.pb.h"
#include "state/extreme_refine.h"
#include "state/item_fusion.h"

namespace {

void melt(Player& player, const dungeons::Melt& request) {
  const auto item = player.character.items.find(request.i64itemid());
  std::map<int, int>& levels = levelsOf(player, furnace);
  const auto now = static_cast<int>(systemTime());
  // A moment in the past counts as now, so a cool furnace saves up no time for later.
  const int hot = std::max(now, levels[cooledAt]);
  if (item == player.character.items.end() || hot - now > longestCooldown(levels[0]))
    return tellGrown(player, furnace, Refusal::notPossible);
  // An essence of 0 means that this kind can't be melted, and it is refused below.
  const int kind = item->second.dwBaseID, count = request.count(), essence = essenceOf(kind) * count;
  if (count < 1 || count > std::min(item->second.dwCount, mostAtOnce(kind)) || essence == 0)
    return tellGrown(player, furnace, Refusal::notPossible);
  if (const Refusal refusal = charge(player, {{kind, count}}); refusal != Refusal::none)
    return tellGrown(player, furnace, refusal);
  // New heat is added to what is left. At 2 seconds per essence, 30 essence melted while 40
  // seconds remain leaves 100 seconds.
  levels[cooledAt] = hot + secondsPerEssence(levels[0]) * essence;
  reward(player, {{globalValue(Global::furnaceEssence), essence}});
  tellGrown(player, furnace);
}

Refusal refine(Player& player, const dungeons::ExtremeRefine& request) {
  const auto item = player.character.items.find(request.i64itemid());
  if (item == player.character.items.end()) return Refusal::notThere;
  const std::map<int, std::int64_t> options = extremeOptions(item->second.dwBaseID);
  // A negative type asks for a random attribute. A type from 0 up names the wanted one, and
  // `directed` then also decides the costs.
  const bool directed = request.attrtype() >= 0;
  if (options.empty() || (directed && !options.contains(request.attrtype()))) return Refusal::notPossible;
  const auto any = std::next(options.begin(), randomNumber(0, static_cast<int>(options.size()) - 1));
  const auto [type, cap] = directed ? *options.find(request.attrtype()) : *any;
  const Refusal refusal = pay(player, extremeRefineCosts(item->second.dwBaseID, directed));
  if (refusal != Refusal::none) return refusal;
  // From a tenth of the cap up to the cap: a cap of 500 gives 50 to 500.
  const int value = randomNumber(static_cast<int>(cap) / 10, static_cast<int>(cap));
  alter(player, [&, type = type](PracticeCharacter& character) {
    // Type and value share one number: type 3 with value 250 is stored as 300250. The result
    // replaces the former one, even if it is lower.
    character.items[request.i64itemid()]._suit = 100'000LL * type + value;
  });
  return Refusal::none;
}

Refusal fuseItems(Player& player, const equipment::pbRongluItemRonghe& request) {
  const Cost made = fusionResult(request.option());
  const std::vector<Stack> product{{made.item, made.needed * request.count()}};
  std::vector<Stack> price;
  for (const Cost& cost : fusionMaterials(request.option())) price.push_back({cost.item, cost.needed * request.count()});
  // An option without materials must be refused here, or its product would be free.
  if (price.empty() || (request.count() != 1 && request.count() != 10)) return Refusal::notPossible;
  if (const Refusal refusal = charge(player, price, 0, product); refusal != Refusal::none) return refusal;
  reward(player, product);
  equipment::FusedItems fused;
  fused.set_option(request.option());
  player.reply(fused);
  return Refusal::none;
}

const Feature smelting{[](Player& player) {
  startGrowing(player, furnace, {{0, 2}, {cooledAt, 0}});
  std::map<int, int>& levels = levelsOf(player, furnace);
  const int longest = 2 * longestCooldown(levels[0]);  // the last melting may have begun just below the limit
  // Without this reset, the furnace would refuse to melt until the clock had caught up with the
  // saved moment.
  if (levels[cooledAt] - systemTime() > longest) {     // the device's clock was ahead
    levels[cooledAt] = 0;
    tellGrown(player, furnace);
  }
  player.on<dungeons::Melt>([&player](const dungeons::Melt& request) { melt(player, request); });
  player.on<dungeons::ImproveFurnace>([&player](const auto&) { tellGrown(player, furnace, raise(player, furnace, 0)); });
  player.on<equipment::pbRongluItemRonghe>(
      [&player](const equipment::pbRongluItemRonghe& request) { return fuseItems(player, request); });
  player.on<dungeons::ExtremeRefine>([&player](const dungeons::ExtremeRefine& request) { return refine(player, request); });
}};

}  // namespace
