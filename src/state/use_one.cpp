/*
 * Takes the first stack of the kind that is neither on a stall nor expired, and uses one of it.
 */
#include "state/use_one.h"

#include <algorithm>

#include "state/items.h"

bool useOneOf(int baseId) {
  const Items held = PackageInfo.getBagList();
  const auto good = std::ranges::find_if(held, [baseId](const ItemRecord& item) {
    return item.dwBaseID == baseId && !item.onStall && !hasExpired(item);
  });
  if (good == held.end()) return false;
  PackageInfo.useItem(good->i64ItemID);
  return true;
}
