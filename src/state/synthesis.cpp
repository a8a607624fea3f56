/*
 * Turns the rows of the recipe table into materials, costs and limits, decides what the player can
 * make from the bag, and sends the requests. A recipe holds little but its row: its methods parse
 * the columns at every call and compare them with the bag and with composeInfo, which the server's
 * message updates. Recipes marked for it are also grouped into chains, whose outcome is worked out
 * in advance.
 */
#include "state/synthesis.h"

#include <algorithm>
#include <set>
#include <tuple>

#include "base/classes.h"
#include "base/messages.h"
#include "base/text.h"
#include "proto/equipment.pb.h"
#include "state/amounts.h"
#include "state/at_hand.h"
#include "state/growing.h"
#include "world/roles.h"

namespace {

// "901003-1|901103-1": items and their counts. The first count is for all kinds together.
Material readMaterial(std::string_view text) {
  Material material;
  for (const Cell entry : Split(text, "|")) {
    const Pieces parts = Split(entry, "-");
    // An entry without a count ends the reading, so a column without a pair gives a material
    // without kinds, which materials() leaves out.
    if (parts.size() < 2) break;
    if (material.kinds.empty()) material.count = parts[1];
    material.kinds.push_back(parts[0]);
  }
  return material;
}

const On<equipment::Synthesised> told{[](const equipment::Synthesised& told) {
  for (const auto& [product, times] : told.made()) composeInfo->data[product] = countOf(times);
  itemComposed();
}};

}  // namespace

int Material::held() const {
  int sum = 0;
  for (const int kind : kinds) sum += PackageInfo.getBagItemNumNotInBaiTanWithoutTimeOut(kind);
  return sum;
}

int Recipe::product() const { return Split(row["获得道具"], "-")[0]; }
int Recipe::productCount() const { return Split(row["获得道具"], "-")[1]; }
bool Recipe::usesPieces() const { return row["分类"] == 1 || row["特殊法宝合成"] == 1; }

std::vector<Material> Recipe::materials() const {
  // Empty columns are skipped and don't use up a place: if columns 1, 3 and 6 are filled, they
  // become materials 0, 1 and 2.
  constexpr const char* columns[] = {"合成材料1", "合成材料2", "合成材料3", "合成材料4", "合成材料5", "合成材料6"};
  std::vector<Material> all;
  for (const char* column : columns)
    if (Material material = readMaterial(row[column]); all.size() < mostMaterials && !material.kinds.empty())
      all.push_back(std::move(material));
  return all;
}

bool Recipe::uses(int item) const {
  return std::ranges::any_of(
      materials(), [item](const Material& material) { return std::ranges::find(material.kinds, item) != material.kinds.end(); });
}

std::optional<Cost> Recipe::extra() const {
  const Cost cost = costOf(Split(row["装备材料"], "|")[0]);
  return cost.item ? std::optional(cost) : std::nullopt;
}

int Recipe::timesLeft(const std::map<int, int>& made) const {
  const int limit = row["合成次数"];
  if (limit <= 0) return -1;
  const auto known = made.find(product());
  // Recipes for the same product share its count. With a limit of 3 and 4 made, the result is 0
  // and not -1, which would mean no limit.
  return std::max(0, limit - (known == made.end() ? 0 : known->second));
}
int Recipe::timesLeft() const { return timesLeft(composeInfo->data); }

bool Recipe::isAllowed() const {
  const std::optional<Cost> more = extra();
  return timesLeft() != 0 && (!more || covered(*more));
}

bool Recipe::canBeMade() const {
  if (!isAllowed()) return false;
  std::map<int, int> taken;  // two materials may need the same kind
  for (const Material& material : materials()) {
    int missing = material.count;
    for (const int kind : material.kinds) {
      // Takes only what earlier materials have left. With 2 of one kind and 4 of another, a
      // material that needs 3 of either takes 2 and 1, and 3 of the second kind remain.
      const int used = std::min(missing, PackageInfo.getBagItemNumNotInBaiTanWithoutTimeOut(kind) - taken[kind]);
      taken[kind] += used;
      missing -= used;
    }
    if (missing > 0) return false;
  }
  if (!usesPieces()) return true;
  std::set<std::int64_t> pieces;  // each material takes a different piece
  // Searching also reserves: insert() succeeds only for a piece that no earlier material has
  // claimed, and any_of stops there. A material without such a piece makes the recipe impossible.
  return std::ranges::all_of(materials(), [&pieces](const Material& material) {
    return std::ranges::any_of(g_getOrderCanComposeItemList(material),
                               [&pieces](const ItemRecord& item) { return pieces.insert(item.i64ItemID).second; });
  });
}

std::vector<Recipe> allRecipes(int job) {
  std::vector<Recipe> found;
  for (const TableRow row : mydb_hecheng_tbl)
    if (isFor(row["职业分类"], job) && row["宝物神炼"] == 0) found.emplace_back(row);
  return found;
}
std::vector<Recipe> allRecipes() { return allRecipes(PlayerPool.getHero()->job); }

Cost chainCost(const Recipe& step) {
  const Pieces pair = Split(step.row["一键合成消耗材料"], "-");
  return {pair[0], std::min<std::int64_t>(pair[1], mostMaterials)};  // at most one piece for each slot
}
// How often a step can be done with so many pieces; 0 for a step without a price.
std::int64_t chainTimes(const Recipe& step, std::int64_t pieces, const std::function<std::int64_t(const Cost&)>& held) {
  // With 10 pieces at 3 each, a step can be done 3 times; if its extra cost is 100 and 250 are
  // held, only 2 times.
  const std::int64_t needed = chainCost(step).needed, times = needed > 0 ? pieces / needed : 0;
  const std::optional<Cost> extra = step.extra();
  return extra && extra->needed > 0 ? std::min(times, held(*extra) / extra->needed) : times;
}
bool hasMonthCard() { return PlayerPool.getHero()->monthcardleftdays > 0; }

std::vector<RecipeChain> recipeChains(int job) {
  std::vector<RecipeChain> chains;
  for (const Recipe& recipe : allRecipes(job)) {
    if (recipe.row["是否一键合成_前端"] != 1) continue;
    const int category = recipe.row["分类_前端"], page = recipe.row["页签_前端"], group = recipe.row["3级页签_前端"];
    auto chain = std::ranges::find_if(chains, [&](const RecipeChain& known) {
      return known.category == category && known.page == page && known.group == group;
    });
    if (chain == chains.end()) {
      const Cell name = recipe.row["3级页签名称_前端"];
      // The first recipe of a group gives the chain its name and products. The iterator is
      // replaced because insertion may invalidate the old one.
      chain = chains.insert(chains.end(), {category, page, group, name ? name : recipe.row["3级页签名称"]});
      for (const Cell product : Split(recipe.row["一键获得道具_前端"], "|"))
        if (product) chain->products.push_back(product);
    }
    // Steps stay in the order of the table, which left() relies on to pass products from one step
    // to the next.
    chain->steps.push_back(recipe);
  }
  return chains;
}
std::vector<RecipeChain> recipeChains() { return recipeChains(PlayerPool.getHero()->job); }

std::vector<int> RecipeChain::left() const {
  std::vector<int> remain;
  std::int64_t made = 0;  // pieces made by the step before
  for (const Recipe& step : steps) {
    const Cost cost = chainCost(step);
    const std::int64_t pieces = made + std::ssize(g_getOrderCanComposeItemList({{cost.item}, 1}));
    const std::int64_t times = chainTimes(step, pieces, [](const Cost& extra) { return heldOf(extra); });
    // If `made` isn't 0, the step before added its product last, so pop_back() removes just that.
    // With 3 made, none in the bag and a cost of 3, nothing of it remains; with 4 made, one is
    // left and the product stays listed.
    if (made > 0 && pieces - times * cost.needed == 0) remain.pop_back();  // all of them were used up
    if (times > 0) remain.push_back(step.product());
    made = times;
  }
  return remain;
}

Sent send_msg_stItemSynthesiseQuery(int firstProduct) {
  equipment::SynthesiseChain request;
  request.set_product(firstProduct);
  return send(request);
}

void composeItem(int fragmentId) {
  // Only the first kind of each material is compared. It exists, since materials() drops those
  // without kinds. Without a match, nothing is sent.
  for (const Recipe& recipe : allRecipes())
    for (const Material& material : recipe.materials())
      if (material.kinds[0] == fragmentId) return void(sendMsg_3_71({}, recipe));
}

Items g_getOrderCanComposeItemList(const Material& material, bool equipment) {
  Items found = PackageInfo.getBagList();
  std::erase_if(found, [&](const ItemRecord& item) {
    return !isMaterial(item) || std::ranges::find(material.kinds, item.dwBaseID) == material.kinds.end();
  });
  std::ranges::stable_sort(found, {}, [equipment, job = PlayerPool.getHero()->job](const ItemRecord& item) {
    const TableRow row = mydb_item_base_tbl[item.dwBaseID];
    const bool canBeSold = row["是否可摆摊"] == 1, isCard = row["是否装备合成卡"] == 1;
    const bool ofOthers = !isCard && row["职业类型|dwOccupation"] != job;
    // Since false sorts before true, cards need the negation to come first. They count as fit for
    // any class and go by item number.
    if (!equipment || isCard) return std::tuple(canBeSold, !isCard, ofOthers, false, std::int64_t{item.dwBaseID});
    return std::tuple(canBeSold, !isCard, ofOthers, CheckISGodWeapon(item), std::int64_t{EquipInfo.getEquipAttack(item)});
  });
  return found;
}

Sent sendMsg_3_71(std::span<const std::int64_t> pieces, const Recipe& recipe) {
  equipment::Synthesise request;
  // The request has exactly three places: one chosen piece is sent as its ID and two zeros, and a
  // fourth would be left out.
  for (std::size_t i = 0; i < 3; ++i) request.add_i64itemid(i < pieces.size() ? pieces[i] : 0);
  request.set_product(recipe.product());
  request.set_recipe(recipe.id());
  return send(request);
}
