#include <algorithm>

#include "base/screen.h"
#include "screens/bag.h"
#include "screens/kit/item_icon.h"
#include "state/items.h"

namespace {

constexpr int pieces = 13187;

Items wearableAt(const WearPlace& place) {
  Items found = PackageInfo.getBagList();
  std::erase_if(found, [&](const ItemRecord& item) { return item.onStall || placeOf(item.dwBaseID) != place; });
  std::ranges::stable_sort(found, std::greater(), [](const ItemRecord& item) { return EquipInfo.getEquipAttack(item); });
  return found;
}

class PieceRow : public Row<ItemRecord> {
 public:
  PieceRow() : Row("通用背包元素1") {
    onTap(34498, [this] { SendMsg_3_6(entry().i64ItemID, placeOf(entry().dwBaseID)->location); });
    write(8972, "穿戴");
  }
  void draw(const ItemRecord& item) override {
    CItemIcon& icon = iconIn(widget(49830));
    icon.setItemDataByCItem(item);
    icon.setFightValueUpOrDownIcon();
    write(28360, EquipInfo.getItemNameBy64id(item.i64ItemID, 9));
    write(957, markup(20, COLOR_RICH::Orange, "战斗力:" + std::to_string(EquipInfo.getEquipAttack(item))));
  }
};

class ChangeEquipBag : public Page {
 public:
  explicit ChangeEquipBag(const WearPlace& place) : Page("通用背包"), place(place) {
    onTap(45086, Sound::close, [this] { close(); });
    listen(itemsChanged, [this] { update(); });
    update();
  }
  void update() override {
    const Items wearable = wearableAt(place);
    if (wearable.empty()) return close();
    list(pieces).renew<PieceRow>(wearable, {.gap = 8});
  }

 private:
  const WearPlace place;
};

Slot<ChangeEquipBag> page{[] { return UI_ChangeEquipBag({LocationType::EQUIP, EQUIP_POS_WEAPON}); }};

}  // namespace

NodeRef UI_ChangeEquipBag(const WearPlace& place) {
  return wearableAt(place).empty() ? NodeRef() : page.open(place);
}
