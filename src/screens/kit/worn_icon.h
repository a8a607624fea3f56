// Slots that offer something to wear while they are empty.
#pragma once
#include "engine/sight.h"
#include "screens/kit/item_icon.h"

// The icon of what is worn, over the offer; none without it. The second half of a double tap on the offer doesn't
// reach it.
inline CItemIcon* showWorn(NodeRef slot, const std::optional<ItemRecord>& worn) {
  CItemIcon& icon = iconIn(slot);
  if (worn && !icon.visible()) comesIntoSight(icon);
  icon.setVisible(worn.has_value());
  if (!worn) return nullptr;
  icon.setItemDataByCItem(*worn);
  return &icon;
}
