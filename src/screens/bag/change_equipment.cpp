#include <algorithm>

#include "base/request_end.h"
#include "base/screen.h"
#include "screens/bag.h"
#include "screens/kit/item_icon.h"
#include "state/companions.h"
#include "state/items.h"
#include "state/king_equipment.h"
#include "state/refine.h"

namespace {

// Treasures that differ in the last digit alone are the same treasure, which can't be worn twice.
bool isSameTreasure(const ItemRecord& one, const ItemRecord& other) { return one.dwBaseID / 10 == other.dwBaseID / 10; }

Items wearableAt(const WearPlace& place, int treasureCell) {
  constexpr LocationType strict[] = {LocationType::KINGCAST, LocationType::FOUR_EQUIP, LocationType::PEAKEQUIP};
  // Elsewhere he sees what he can't wear yet, too.
  Items found = std::ranges::count(strict, place.location)
                    ? EquipInfo.getCouldWearEquip(place.position, place.location)
                    : PackageInfo.getBagList();
  Items worn = EquipInfo.getWearedTrearureEquip(place.position);
  const std::optional<ItemRecord> first = EquipInfo.getWearedEquipByPos(place.position);
  if (treasureCell && first) worn.push_back(*first);
  std::erase_if(found, [&](const ItemRecord& item) {
    return item.onStall || wearPlaceOf(item.dwBaseID) != place || !isBorne(item.dwBaseID) ||
           std::ranges::any_of(worn, [&](const ItemRecord& other) { return isSameTreasure(item, other); });
  });
  std::ranges::stable_sort(found, std::greater(), [](const ItemRecord& item) { return EquipInfo.getEquipAttack(item); });
  return found;
}

void closePage();

class PieceRow : public Row<ItemRecord> {
 public:
  explicit PieceRow(int treasureCell) : Row("通用背包元素1") {
    onTap("act", [this, treasureCell] {
      if (treasureCell) {
        wearInCell(entry().i64ItemID, treasureCell);
        return closePage();
      }
      SendMsg_3_6(entry().i64ItemID, wearPlaceOf(entry().dwBaseID)->location).movesRows();
    });
    write("act text", "穿戴");
  }
  void draw(const ItemRecord& item) override {
    CItemIcon& icon = iconIn(widget("icon"));
    icon.setItemDataByCItem(item);
    icon.setFightValueUpOrDownIcon();
    write("name", EquipInfo.getItemNameBy64id(item.i64ItemID, 9) +
                      markup(18, COLOR_RICH::White,
                             "  " + mydb_item_base_tbl[item.dwBaseID]["等级需求|dwNeedLevel"] + "级"));
    const WearPlace place = *placeOf(item.dwBaseID);
    const int grown = PackageInfo.getItemType(item.dwBaseID) == Package::treasure
                          ? RefineInfo->getRefineInfo(place.position)
                          : EquipInfo.getIntensifyResult(place.position, place.location);
    write("description",
          "类型:" + std::string(positionName(item.dwBaseID)) +
              (grown > 0 ? markup(20, COLOR_RICH::Green, " +" + std::to_string(grown)) : "") +
              markup(20, COLOR_RICH::Orange, "  战斗力:" + std::to_string(EquipInfo.getEquipAttack(item))));
  }
};

class ChangeEquipBag : public Page {
 public:
  ChangeEquipBag(const WearPlace& place, int treasureCell) : Page("通用背包"), place(place), cell(treasureCell) {
    onTap("close", Sound::close, [this] { close(); });
    listen(itemsChanged, [this] { update(); });
    update();
  }
  void update() override {
    const Items wearable = wearableAt(place, cell);
    if (wearable.empty()) return close();
    list("pieces").renew<PieceRow>(wearable, {.gap = 8}, cell);
  }

 private:
  const WearPlace place;
  const int cell;
};

Slot<ChangeEquipBag> page{[] { return UI_ChangeEquipBag({LocationType::EQUIP, EQUIP_POS_WEAPON}); }};
void closePage() { page.close(); }

}  // namespace

NodeRef UI_ChangeEquipBag(const WearPlace& place, int treasureCell) {
  if (!wearableAt(place, treasureCell).empty()) return page.open(place, treasureCell);
  if (treasureCell) PushMsg("暂无可穿戴的宝物");
  return {};
}
