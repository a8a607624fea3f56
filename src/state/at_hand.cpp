/*
 * Decides what the hero can do with an item now, from the item's record, its table row and what he
 * wears. The checks only read state; wearBest alone sends something, after taking its candidates
 * and its choice from EquipInfo.
 */
#include "state/at_hand.h"

#include <algorithm>

#include "base/classes.h"
#include "base/levels.h"
#include "base/tables.h"
#include "world/roles.h"

bool isAtHand(const ItemRecord& item) { return !item.onStall && !hasExpired(item); }
bool isMaterial(const ItemRecord& item) { return isAtHand(item) && !item._Parm8; }

bool canWear(int baseId) {
  const RoleRef<HeroRecord> hero = PlayerPool.getHero();
  const TableRow row = mydb_item_equip_tbl[baseId];
  // All conditions must hold together. The reincarnations are derived from the hero's level and
  // not read from his record.
  return row["需求等级|nNeedLev"] <= hero->dwLevel && row["需求巅峰等级"] <= hero->peaklevel &&
         row["转生需求"] <= ReincarnationInfo.getShowLv(hero->dwLevel).reincarnations && isFor(row["需求职业|nJob"], hero->job);
}

// Treasures are of the same kind if their rows differ only in the last digit.
bool wearsInAnotherCell(const ItemRecord& treasure, int cell) {
  // Other items leave here, before their place is looked up and dereferenced.
  if (PackageInfo.getItemType(treasure.dwBaseID) != Package::treasure) return false;
  const int position = placeOf(treasure.dwBaseID)->position;
  Items worn = EquipInfo.getWearedTrearureEquip(position);
  if (cell) {
    // For another cell, the treasure there drops out, while the one in the own position stays on
    // and so has to be compared, too.
    std::erase_if(worn, [cell](const ItemRecord& item) { return item.btIndex == cell; });  // this treasure would replace it
    if (const std::optional<ItemRecord> first = EquipInfo.getWearedEquipByPos(position)) worn.push_back(*first);
  }
  // Dividing by 10 removes the last digit: 12341 and 12345 both give 1234 and count as the same
  // kind.
  return std::ranges::count(worn, treasure.dwBaseID / 10, [](const ItemRecord& item) { return item.dwBaseID / 10; }) > 0;
}

bool wearBest(int position, LocationType location) {
  const std::optional<ItemRecord> best = EquipInfo.chooseBestEquip(EquipInfo.getCouldWearEquip(position, location));
  if (best) SendMsg_3_6(best->i64ItemID, location);
  // True means that the request was sent, not that the server has already put the item on.
  return best.has_value();
}
