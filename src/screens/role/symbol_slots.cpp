#include "screens/role/symbol_slots.h"

#include <algorithm>

#include "base/screen.h"
#include "screens/kit/item_icon.h"
#include "state/items.h"

namespace {

constexpr int title = 36334, neckFrame = 5265, beltFrame = 60813;

struct Set {
  int tab;
  const char* picture;
  int first;  // of its positions
};
constexpr Set sets[] = {{18104, "qinglong", 0}, {60589, "baihu", 6},      {51724, "zhuque", 12},
                        {31047, "xuanwu", 18},  {18942, "rongyaotz", 24}, {51623, "dianfeng", 32}};
constexpr int honour = 4, peak = 5;

// Where a slot's position stands in a set. The peak equipment has an order of its own, and only it and the
// honour suit have a weapon and clothes.
struct SymbolSlot {
  int offer, frame, place, peakPlace;
};
constexpr SymbolSlot slots[] = {{43970, neckFrame, 0, 1}, {30280, 28467, 1, 2},     {20174, 39311, 2, 3},
                                {9636, 3373, 3, 5},       {26474, beltFrame, 4, 6}, {20014, 11404, 5, 7},
                                {1878, 14456, 6, 0},      {15968, 41304, 7, 4}};

LocationType locationOf(int set) { return set == peak ? LocationType::PEAKEQUIP : LocationType::FOUR_EQUIP; }
int positionOf(int set, const SymbolSlot& slot) {
  return sets[set].first + (set == peak ? slot.peakPlace : slot.place);
}

}  // namespace

SymbolSlots::SymbolSlots(const Widgets& panel) : panel(panel) {
  for (int set = 0; set < static_cast<int>(std::size(sets)); ++set)
    panel.onTap(sets[set].tab, [this, set] { choose(set); });
  for (const SymbolSlot& slot : slots)
    panel.onTap(slot.offer, [this, &slot] {
      const LocationType location = locationOf(chosen);
      if (const auto best =
              EquipInfo.chooseBestEquip(EquipInfo.getCouldWearEquip(positionOf(chosen, slot), location)))
        SendMsg_3_6(best->i64ItemID, location);
    });
}

void SymbolSlots::open() {
  const auto wearsSome = [](int set) {
    return std::ranges::any_of(slots, [set](const SymbolSlot& slot) {
      return slot.place < 6 && EquipInfo.getWearedEquipByPos(positionOf(set, slot), LocationType::FOUR_EQUIP);
    });
  };
  int first = 0;
  while (first < honour && !wearsSome(first)) ++first;
  choose(first == honour ? 0 : first);
}

void SymbolSlots::choose(int set) {
  chosen = set;
  draw();
}

void SymbolSlots::draw() {
  panel.picture(title, std::string("res/UIEditor/Ostrel/property/") + sets[chosen].picture + ".png");
  for (const Set& set : sets) {
    if (&set == &sets[chosen])
      FUN_Shader_Close(panel.widget(set.tab));
    else
      FUN_Shader_HD(panel.widget(set.tab));
  }
  const bool whole = chosen >= honour;
  panel.picture(neckFrame, whole ? "res/UIEditor/Ostrel/property/gold7.png"
                                 : "res/UIEditor/Ostrel/property/bingjianxiang.png");
  panel.picture(beltFrame, whole ? "res/UIEditor/Ostrel/property/gold10.png"
                                 : "res/UIEditor/Ostrel/property/bingjianyao.png");

  const LocationType location = locationOf(chosen);
  for (const SymbolSlot& slot : slots) {
    const int position = positionOf(chosen, slot);
    const bool there = whole || slot.place < 6;
    const auto worn = there ? EquipInfo.getWearedEquipByPos(position, location) : std::nullopt;
    panel.widget(slot.frame)->parent()->setVisible(there);
    panel.showIf(there && !worn && EquipInfo.hasEquipByPos(position, location), slot.offer);
    CItemIcon& icon = iconIn(panel.widget(slot.frame));
    icon.setVisible(worn.has_value());
    if (!worn) continue;
    icon.setItemDataByCItem(*worn);
    const int enhanced = EquipInfo.getIntensifyResult(position, location);
    icon.setNumber(enhanced > 0 ? markup(20, COLOR_RICH::Green, "+" + std::to_string(enhanced)) : "");
  }
}
