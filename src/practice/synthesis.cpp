/*
 * Turns materials or worn-out pieces into new items, one recipe at a time or along a whole chain
 * of recipes. A single request passes through synthesise(), which checks everything, then takes
 * the price and only then hands over the product; a chain passes through runChain(), which works
 * directly on the character's items. Both add up the dragon steel in the gilded pieces they
 * consume and send it back at the end. Each request is answered by tell() with its result and the
 * counts of limited recipes.
 */
#include "state/synthesis.h"

#include <algorithm>

#include "practice/belongings.h"
#include "practice/mail.h"
#include "practice/player.h"
#include "proto/equipment.pb.h"

namespace {

// Without a code this only reports the counts, as at the start. The handlers pass a bool, which
// arrives here as 1 for success and 0 for failure.
void tell(Player& player, std::optional<int> code) {
  equipment::Synthesised told;
  if (code) told.set_code(*code);
  told.mutable_made()->insert(player.character.synthesised.begin(), player.character.synthesised.end());
  player.reply(told);
}

// Returns the items to use for the materials. If several kinds are possible, the first ones that the character has are used.
std::vector<Stack> stacksFor(const PracticeCharacter& character, const std::vector<Material>& materials) {
  std::vector<Stack> stacks;
  for (const Material& material : materials) {
    // If 5 are needed and the character has 3 of the first kind and 4 of the second, the stacks
    // are 3 and 2. Once nothing is missing, further kinds add no stack.
    int missing = material.count;
    for (const int kind : material.kinds) {
      const int used = static_cast<int>(std::min<std::int64_t>(missing, held(character, kind)));
      if (used > 0) stacks.push_back({kind, used});
      missing -= used;
    }
    if (missing > 0) stacks.push_back({material.kinds[0], missing});  // so that the price is refused
  }
  return stacks;
}

// An id that the character doesn't have never fits, so ids from the request can be passed in
// unchecked.
bool fits(const PracticeCharacter& character, const Material& material, std::int64_t id) {
  const auto item = character.items.find(id);
  return item != character.items.end() && std::ranges::find(material.kinds, item->second.dwBaseID) != material.kinds.end();
}

// Returns the dragon steel that was used to gild a piece.
int steelIn(const ItemRecord& piece) { return CheckISGodWeapon(piece) ? int(mydb_goldweapon_tbl[piece.dwBaseID]["数量"]) : 0; }

bool synthesise(Player& player, const equipment::Synthesise& request) {
  PracticeCharacter& character = player.character;
  const std::vector<Recipe> recipes = allRecipes(character.job);
  const auto recipe = std::ranges::find(recipes, request.recipe(), &Recipe::id);
  if (recipe == recipes.end()) return !refuse(player, Refusal::itemsShort);
  // 0 means that the limit is reached. A negative number passes too, and isn't counted below.
  const int left = recipe->timesLeft(character.synthesised);
  if (left == 0) return !refuse(player, Refusal::notPossible);
  const std::vector<Material> materials = recipe->materials();
  std::vector<Stack> stacks;
  int steel = 0;
  if (const std::optional<Cost> extra = recipe->extra()) stacks.push_back({extra->item, static_cast<int>(extra->needed)});
  if (recipe->usesPieces()) {
    std::vector<std::int64_t> pieces(request.i64itemid().begin(), request.i64itemid().end());
    std::erase(pieces, 0);  // places that the recipe leaves empty
    bool enough = pieces.size() >= materials.size();
    for (std::size_t i = 0; enough && i < materials.size(); ++i) enough = fits(character, materials[i], pieces[i]);
    // At this point the stacks hold at most the extra cost. It has to be checked before the pieces
    // are taken, because the charge for it comes after them.
    for (const Stack& stack : stacks) enough = enough && held(character, stack.item) >= stack.count;
    if (!enough) return !refuse(player, Refusal::itemsShort);
    // The steel is added up while the records still exist; chargePieces() takes them away.
    for (const std::int64_t id : pieces)
      if (const auto piece = character.items.find(id); piece != character.items.end()) steel += steelIn(piece->second);
    if (refuse(player, chargePieces(player, pieces))) return false;
  } else {
    const std::vector<Stack> more = stacksFor(character, materials);
    stacks.insert(stacks.end(), more.begin(), more.end());
  }
  const std::vector<Stack> product{{recipe->product(), recipe->productCount()}};
  // Pieces are gone by now, and have made room for the product.
  if (refuse(player, charge(player, stacks, 0, recipe->usesPieces() ? std::vector<Stack>() : product))) return false;
  if (left > 0) ++character.synthesised[recipe->product()];
  reward(player, product);
  if (steel > 0) sendSteelBack(player, steel);
  return true;
}

// Does each step of a chain as often as the materials allow.
bool runChain(Player& player, int product) {
  const std::vector<RecipeChain> chains = recipeChains(player.character.job);
  // A chain goes by the product of its first step, not of its last.
  const auto chain = std::ranges::find(chains, product, [](const RecipeChain& one) { return one.steps[0].product(); });
  if (chain == chains.end() || player.hero.monthcardleftdays() <= 0) return !refuse(player, Refusal::notPossible);
  bool made = false;
  int steel = 0;
  alter(player, [&](PracticeCharacter& character) {
    for (const Recipe& step : chain->steps) {
      const Cost cost = chainCost(step);
      // Gathered anew for each step, since the steps before it have taken and given items.
      std::vector<std::int64_t> pieces;
      for (const auto& [id, item] : character.items)
        if (item.dwBaseID == cost.item && item.btLocation == LocationType::BAG && !item.onStall && !item._Parm8)
          pieces.push_back(id);
      // Pieces that aren't gilded precede gilded ones, and within each group the lower attack goes
      // first. The front of the list is what gets used up.
      std::ranges::stable_sort(pieces, {}, [&character](std::int64_t id) {  // the least valuable pieces come first
        const ItemRecord& piece = character.items.at(id);
        return std::pair(CheckISGodWeapon(piece), EquipInfo.getEquipAttack(piece));
      });
      const std::int64_t times =
          chainTimes(step, std::ssize(pieces), [&character](const Cost& extra) { return held(character, extra.item); });
      // With 2 times and 3 pieces needed for each, the first six pieces leave. Extracting yields
      // the record, so its steel can still be read.
      for (std::int64_t i = 0; i < times * cost.needed; ++i) steel += steelIn(character.items.extract(pieces[i]).mapped());
      if (const std::optional<Cost> extra = step.extra()) take(character, {extra->item, static_cast<int>(times * extra->needed)});
      if (times > 0) give(character, {step.product(), static_cast<int>(times)});
      // One step that succeeds is enough for the whole chain to count as done.
      made = made || times > 0;
    }
  });
  if (steel > 0) sendSteelBack(player, steel);
  return made || !refuse(player, Refusal::itemsShort);
}

// The request is carried out before tell() reads the counts, so the answer already includes what
// was just made.
const Feature synthesis{[](Player& player) {
  tell(player, {});
  player.on<equipment::Synthesise>(
      [&player](const equipment::Synthesise& request) { tell(player, synthesise(player, request)); });
  player.on<equipment::SynthesiseChain>(
      [&player](const equipment::SynthesiseChain& request) { tell(player, runChain(player, request.product())); });
}};

}  // namespace
