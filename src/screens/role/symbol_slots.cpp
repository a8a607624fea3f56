/*
 * Shows one of six equipment sets in the same eight slots. locationOf and positionOf translate a
 * set and a slot into the place where the piece is kept; drawing and the offer buttons share them,
 * so a tap fills the very position that was drawn. Choosing a set, by tap or through open, stores
 * it and redraws.
 */
#include "screens/role/symbol_slots.h"

#include "base/screen.h"
#include "screens/kit/worn_icon.h"
#include "state/at_hand.h"
#include "state/items.h"

namespace {

struct Set {
  const char* picture;
  int first;  // its first position
};
constexpr Set sets[] = {{"qinglong", 0}, {"baihu", 6}, {"zhuque", 12}, {"xuanwu", 18}, {"rongyaotz", 24}, {"dianfeng", 32}};
// Indexes into sets. These two must stay last, since draw tests for both with chosen >= honour.
constexpr int honour = 4, peak = 5;

// The peak equipment has another order of positions. Only it and the honour suit have a weapon and clothes.
constexpr int slots = 8, neck = 0, belt = 4, ofAllSets = 6;
// Slot 0 of the peak equipment is position 32 + 1 = 33 and slot 6 is 32 + 0 = 32. In the honour
// suit slot 6 is simply 24 + 6 = 30.
constexpr int placeInPeak[slots] = {1, 2, 3, 5, 6, 7, 0, 4};

LocationType locationOf(int set) { return set == peak ? LocationType::PEAKEQUIP : LocationType::FOUR_EQUIP; }
int positionOf(int set, int slot) { return sets[set].first + (set == peak ? placeInPeak[slot] : slot); }

}  // namespace

SymbolSlots::SymbolSlots(const Widgets& panel) : panel(panel) {
  for (int set = 0; set < static_cast<int>(std::size(sets)); ++set) panel.onTap(nth("set", set), [this, set] { choose(set); });
  // The chosen set is read at the time of the tap, so the buttons are wired once for all sets.
  for (int slot = 0; slot < slots; ++slot)
    panel.onTap(nth("offer", slot), [this, slot] { wearBest(positionOf(chosen, slot), locationOf(chosen)); });
}

void SymbolSlots::open() {
  const auto wearsSome = [](int set) {
    for (int slot = 0; slot < ofAllSets; ++slot)
      if (EquipInfo.getWearedEquipByPos(positionOf(set, slot), LocationType::FOUR_EQUIP)) return true;
    return false;
  };
  // Only the four symbol sets are searched. If none of them has a worn piece, the first one opens,
  // even if the honour suit or the peak equipment is worn.
  int first = 0;
  while (first < honour && !wearsSome(first)) ++first;
  choose(first == honour ? 0 : first);
}

void SymbolSlots::choose(int set) {
  chosen = set;
  draw();
}

void SymbolSlots::draw() {
  panel.picture("symbol title", std::string("res/UIEditor/Ostrel/property/") + sets[chosen].picture + ".png");
  for (int set = 0; set < static_cast<int>(std::size(sets)); ++set)
    panel.widget(nth("set", set))->setLook(set == chosen ? Look::plain : Look::grey);
  const bool whole = chosen >= honour;
  panel.picture(nth("symbol", neck),
                whole ? "res/UIEditor/Ostrel/property/gold7.png" : "res/UIEditor/Ostrel/property/bingjianxiang.png");
  panel.picture(nth("symbol", belt),
                whole ? "res/UIEditor/Ostrel/property/gold10.png" : "res/UIEditor/Ostrel/property/bingjianyao.png");

  const LocationType location = locationOf(chosen);
  for (int slot = 0; slot < slots; ++slot) {
    const int position = positionOf(chosen, slot);
    const bool there = whole || slot < ofAllSets;
    // A slot that the set lacks must not be looked up: slot 6 of the first set would give position
    // 6, which is the first position of the second set.
    const auto worn = there ? EquipInfo.getWearedEquipByPos(position, location) : std::nullopt;
    for (const Held<Node>& part : panel.widget(nth("symbol", slot))->parent()->children()) part->setVisible(there);
    panel.showIf(there && !worn && EquipInfo.hasEquipByPos(position, location), nth("offer", slot));
    CItemIcon* const icon = showWorn(panel.widget(nth("symbol", slot)), worn);
    if (!icon) continue;
    const int enhanced = EquipInfo.getIntensifyResult(position, location);
    // An empty text replaces the number of a piece that isn't enhanced.
    icon->setNumber(enhanced > 0 ? markup(20, COLOR_RICH::Green, "+" + std::to_string(enhanced)) : "");
  }
}
