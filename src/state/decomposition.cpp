/*
 * Sorts items into kinds, finds those in the bag that can be decomposed, works out what they
 * bring, and sends the request. Everything rests on decomposeKind(): the kind and the item's
 * quality select a row of the table, and an item without a row can't be decomposed. The manual and
 * the automatic choice both go through inBag() and differ only in their test, where canSpare()
 * narrows canDecompose(). The day's count of pattern materials is taken from the server's answer.
 */
#include "state/decomposition.h"

#include <algorithm>

#include "base/globals.h"
#include "base/levels.h"
#include "base/messages.h"
#include "base/text.h"
#include "proto/dungeons.pb.h"
#include "proto/equipment.pb.h"
#include "state/amounts.h"
#include "state/cards.h"
#include "state/extreme_refine.h"
#include "state/king_equipment.h"
#include "world/roles.h"

namespace {

const Table mydb_fenjie_tbl{"fenjie"};

TableRow rowOf(const ItemRecord& item) {
  // The index is built once, at the first call. The enum's number is half of the key, so the
  // values of DecomposeKind must stay equal to those in the table.
  static const TableIndex earnings(mydb_fenjie_tbl, {"分解类型", "品质"});
  return earnings(static_cast<int>(decomposeKind(item)), mydb_item_base_tbl[item.dwBaseID]["道具阶数|nQuality"].integer());
}

// Expired items are included: the player can only get rid of them here.
bool canDecompose(const ItemRecord& item, DecomposeKind kind) {
  // `none` has two meanings here: as the wanted kind it accepts every kind, but an item whose own
  // kind is `none` is refused.
  const DecomposeKind its = decomposeKind(item);
  return !item.onStall && its != DecomposeKind::none && (kind == DecomposeKind::none || its == kind) && rowOf(item);
}
bool canSpare(const ItemRecord& item, DecomposeKind kind) {
  if (!canDecompose(item, kind)) return false;
  if (kind == DecomposeKind::inscription || kind == DecomposeKind::item) return true;
  if (decomposeKind(item) == DecomposeKind::treasure) return false;  // the player has to choose treasures himself
  // A card at level 0 isn't active yet, so it is kept.
  if (const int card = cardIn(item.dwBaseID)) return cards.level(card) > 0;
  if (kingGrade(item.dwBaseID) || extremeAttribute(item).first) return false;  // needed for fusion, or worth selling
  // Without a worn piece to compare with, the item is kept. A worn piece of equal attack is enough
  // to spare it.
  const std::optional<ItemRecord> worn = EquipInfo.wornInPlaceOf(item.dwBaseID);
  // If the worn piece expires one day, the hero will need this one again.
  return worn && !expires(*worn) && EquipInfo.getEquipAttack(*worn) >= EquipInfo.getEquipAttack(item);
}

Items inBag(bool (*suits)(const ItemRecord&, DecomposeKind), DecomposeKind kind) {
  Items found = PackageInfo.getBagList();
  std::erase_if(found, [&](const ItemRecord& item) { return !suits(item, kind); });
  // Groups the items by kind, with the weakest first in each group. Items that are equal in both
  // keep their order in the bag.
  std::ranges::stable_sort(found, {},
                           [](const ItemRecord& item) { return std::pair(decomposeKind(item), EquipInfo.getEquipAttack(item)); });
  return found;
}

// An answer without a count of patterns leaves today's number as it is.
const On<equipment::Decomposed> decomposed{[](const equipment::Decomposed& told) {
  if (told.has_patterns()) {
    patternMaterials->today = told.patterns();
    patternMaterialsChanged();
  }
}};

}  // namespace

// The order of the tests matters. Inscriptions and fragments must be recognized before an item
// without a place to wear it is given up as `none`, and gold weapons before the rest is divided
// into treasures and equipment.
DecomposeKind decomposeKind(const ItemRecord& item) {
  if (cardIn(item.dwBaseID)) return DecomposeKind::card;
  const std::optional<WearPlace> place = placeOf(item.dwBaseID);
  if (itemType(item.dwBaseID) == ITEM_TYPE_INSCRIPTION) return DecomposeKind::inscription;
  if (itemType(item.dwBaseID) == ITEM_TYPE_FRAGMENT) return DecomposeKind::item;
  if (!place) return DecomposeKind::none;
  if (place->location == LocationType::MOUNT) return DecomposeKind::mountGear;
  if (place->location == LocationType::FIGHT_SOUL) return DecomposeKind::soulGear;
  if (CheckISGodWeapon(item)) return DecomposeKind::goldWeapon;
  return PackageInfo.getItemType(item.dwBaseID) == Package::treasure ? DecomposeKind::treasure : DecomposeKind::equipment;
}

Items handGetDecomposeEquip(DecomposeKind kind) { return inBag(canDecompose, kind); }
Items autoGetDecomposeEquip(DecomposeKind kind) { return inBag(canSpare, kind); }
bool hasSpare(DecomposeKind kind) {
  // Needs neither the copy nor the sorting of inBag(), and stops at the first item that suits.
  return std::ranges::any_of(PackageInfo.getBagList(), [kind](const ItemRecord& item) { return canSpare(item, kind); });
}

// Chances are counted downwards to tell them from certain earnings: a stack of 3 items that may
// each yield item 500 gives -3 for it.
std::map<int, int> calculateDecomposeEarnings(const Items& items) {
  std::map<int, int> sums, chances;
  for (const ItemRecord& item : items) {
    for (const Cell chance : Split(rowOf(item)["概率获得"], "|"))
      if (chance > 0) chances[chance] -= item.dwCount;
    // An entry "500-2" means two pieces of item 500, so a stack of 3 adds 6.
    for (const Cell earning : Split(rowOf(item)["获得道具"], "|")) {
      const Pieces parts = Split(earning, "-");
      sums[parts[0]] += int(parts[1]) * item.dwCount;
    }
    // Half of the essence that was spent on an awakened piece comes back, but none of the force.
    for (const auto& [material, count] : awakeningCost(item))
      if (material != awakeningForce) sums[material] += countOf(count / 2);
  }
  sums.merge(chances);  // an item that is certain isn't shown as a chance, too
  return sums;
}
// The number of reincarnations is the index into patternCaps. Clamping keeps it inside the array,
// so a hero with 9 of them gets the last limit, at index 7.
int PatternMaterials::cap(int heroLevel) {
  const int turns = ReincarnationInfo.getShowLv(heroLevel).reincarnations;
  return globalValue(patternCaps[std::clamp<int>(turns, 0, std::size(patternCaps) - 1)]);
}
bool PatternMaterials::bEnoughFive() const { return today >= cap(PlayerPool.getHero()->dwLevel); }
bool isRareToDecompose(const ItemRecord& item) { return mydb_item_base_tbl[item.dwBaseID]["稀有分解提示"] > 0; }

// The first item decides which message carries all the ids, so gold weapons must not be mixed with
// other kinds. An empty list sends nothing.
Sent decompose(const Items& items) {
  if (items.empty()) return {};
  // Generic, because the two messages are different types that share the name of their id field.
  const auto order = [&items](auto request) {
    for (const ItemRecord& item : items) request.add_i64itemid(item.i64ItemID);
    return send(request);
  };
  const bool areGold = decomposeKind(items[0]) == DecomposeKind::goldWeapon;
  return areGold ? order(dungeons::DecomposeGoldWeapons()) : order(equipment::Decompose());
}
