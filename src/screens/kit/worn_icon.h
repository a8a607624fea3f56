// For slots that open a choice of things to wear while they are empty.
#pragma once
#include "engine/sight.h"
#include "screens/kit/item_icon.h"

// Shows the icon of the worn item over the slot, or removes it if nothing is worn. A new icon ignores taps for a moment, since
// the second tap of a double tap was meant for the empty slot.
inline CItemIcon* showWorn(NodeRef slot, const std::optional<ItemRecord>& worn) {
  CItemIcon& icon = iconIn(slot);
  if (worn && !icon.visible()) comesIntoSight(icon);
  icon.setVisible(worn.has_value());
  if (!worn) return nullptr;
  icon.setItemDataByCItem(*worn);
  return &icon;
}
