/*
 * Connects the king's equipment slots and the two switches for showing the king's weapon and
 * clothes with the role panel. wireKingSlots() sets up the taps, whose handlers look up the
 * current state when they run. drawKingSlots() brings the widgets in line with that state and can
 * be repeated after each change.
 */
#include "screens/kit/king_slots.h"

#include "base/screen.h"
#include "screens/king.h"
#include "screens/kit/worn_icon.h"
#include "state/at_hand.h"
#include "state/insurance.h"
#include "state/king_equipment.h"
#include "state/user_config.h"

namespace {

// One switch: the row to tap, the box with the check mark, the slot that must hold a piece, the
// setting, and the message if the piece is missing.
struct Shown {
  Tag row, box;
  int slot;
  UserConfigIndex config;
  std::string_view missing;
};
constexpr Shown looks[] = {
    {"show king weapon", "king weapon shown", EQUIP_POS_WEAPON, USERCONFIG_KINGCASTWEAPON, "还未穿戴王者武器"},
    {"show king clothes", "king clothes shown", EQUIP_POS_SUIT, USERCONFIG_KINGCASTCLOTH, "还未穿戴王者衣服"}};

}  // namespace

void wireKingSlots(const Widgets& panel) {
  for (int slot = 0; slot < kingSlots; ++slot) {
    panel.onTap(nth("king slot", slot), [slot, place = panel.widget(nth("king slot", slot))] {
      if (kingPieceAt(slot)) iconIn(place).tap();  // a tap on the slot's rim counts as one on the icon
      else wearBest(slot, LocationType::KINGCAST);
    });
    panel.onTap(nth("lock", slot), [slot] { PushUI(UI_RoleKingCast(slot)); });
    FUN_Shader_Shine(panel.widget(nth("lock text", slot)));
  }
  // The handlers may keep a reference to `look`, since the table lives as long as the program.
  for (const Shown& look : looks)
    panel.onTap(look.row, [&look] {
      const bool on = !isSwitchedOn(look.config);
      // Only switching on needs the piece. Switching off works even after it has been taken off.
      if (on && !kingPieceAt(look.slot)) return PushMsg(look.missing);
      switchConfig(look.config, on);
    });
}

void drawKingSlots(const Widgets& panel) {
  for (int slot = 0; slot < kingSlots; ++slot) {
    const std::optional<ItemRecord> worn = kingPieceAt(slot);
    panel.showIf(!isUnlocked(slot), nth("lock", slot));
    // An empty slot appears only if it is unlocked and there is equipment for it.
    panel.showIf(worn || (isUnlocked(slot) && EquipInfo.hasEquipByPos(slot, LocationType::KINGCAST)), nth("king slot", slot));
    CItemIcon* const icon = showWorn(panel.widget(nth("king slot", slot)), worn);
    if (!icon) continue;
    // This level belongs to the slot and not to the piece, so it replaces the icon's own number;
    // level 0 clears it.
    const int level = kingCasting.level(slot);
    icon->setNumber(level ? markup(20, COLOR_RICH::Blue, "+" + std::to_string(level)) : "");
  }
  for (const Shown& look : looks) panel.widget<Image>(look.box)->wear(isSwitchedOn(look.config) ? "check.on" : "check.off");
}

std::vector<std::pair<int, NodeRef>> kingWearSlots(const Widgets& panel) {
  std::vector<std::pair<int, NodeRef>> found;
  for (int slot = 0; slot < kingSlots; ++slot)
    found.emplace_back(Insurance::kingPositions + slot, panel.widget(nth("king slot", slot)));
  return found;
}
