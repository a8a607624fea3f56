/*
 * Offers the pieces in the bag that can replace what the hero wears in one place, strongest first.
 * UI_ChangeEquipBag opens the page only if wearableAt finds something. The page asks wearableAt
 * again whenever itemsChanged is raised, refills its rows and closes itself once the list is
 * empty. A tap on a row only sends a request. The place and the treasure cell stay fixed while the
 * page is open, and cell 0 stands for the ordinary way of wearing.
 */
#include <algorithm>

#include "base/request_end.h"
#include "base/screen.h"
#include "screens/bag.h"
#include "screens/kit/item_icon.h"
#include "screens/kit/word_art.h"
#include "state/at_hand.h"
#include "state/companions.h"
#include "state/items.h"
#include "state/king_equipment.h"
#include "state/refine.h"

namespace {

Items wearableAt(const WearPlace& place, int treasureCell) {
  constexpr LocationType strict[] = {LocationType::KINGCAST, LocationType::FOUR_EQUIP, LocationType::PEAKEQUIP};
  // For other places the list also contains equipment that the hero can't wear yet.
  Items found = std::ranges::count(strict, place.location) ? EquipInfo.getCouldWearEquip(place.position, place.location)
                                                           : PackageInfo.getBagList();
  // A piece must pass all four tests to stay. An item without a wear place compares unequal to
  // `place`, so this also drops everything in the bag list that isn't equipment.
  std::erase_if(found, [&](const ItemRecord& item) {
    return !isAtHand(item) || wearPlaceOf(item.dwBaseID) != place || !isBorne(item.dwBaseID) ||
           wearsInAnotherCell(item, treasureCell);
  });
  // The sort is stable, so pieces of equal attack keep the order of the list they came from.
  std::ranges::stable_sort(found, std::greater(), [](const ItemRecord& item) { return EquipInfo.getEquipAttack(item); });
  return found;
}

class PieceRow : public Row<ItemRecord> {
 public:
  explicit PieceRow(int treasureCell) : Row("通用背包元素") {
    onTap("wear", [this, treasureCell] {
      const std::int64_t piece = entry().i64ItemID;
      // A cell other than 0 names the treasure cell to fill. With 0 the location is derived from
      // the piece itself.
      const Sent sent =
          treasureCell ? wearInCell(piece, treasureCell) : SendMsg_3_6(piece, wearPlaceOf(entry().dwBaseID)->location);
      sent.movesRows();
    });
  }
  void draw(const ItemRecord& item) override {
    CItemIcon& icon = iconIn(widget("icon"));
    icon.setItemDataByCItem(item);
    icon.setTouchable(false);               // a tap anywhere on the row wears the piece
    icon.setFightValueUpOrDownIcon(false);  // marks stronger pieces only
    write("name", EquipInfo.getItemNameBy64id(item.i64ItemID, 9) +
                      markup(18, COLOR_RICH::White, "  " + mydb_item_base_tbl[item.dwBaseID]["等级需求|dwNeedLevel"] + "级"));
    // The place is used unchecked, so a row may only be given items that have one.
    const WearPlace place = *placeOf(item.dwBaseID);
    // The level is looked up by place and not by piece, so rows for the same place show the same
    // "+" number. Treasures take the refine level, other equipment the intensify level, and a
    // level of 0 is left out of the text.
    const int grown = PackageInfo.getItemType(item.dwBaseID) == Package::treasure
                          ? RefineInfo->getRefineInfo(place.position)
                          : EquipInfo.getIntensifyResult(place.position, place.location);
    write("description", "类型:" + std::string(positionName(item.dwBaseID)) +
                             (grown > 0 ? markup(20, COLOR_RICH::Green, " +" + std::to_string(grown)) : "") +
                             markup(20, COLOR_RICH::Orange, "  战斗力:" + std::to_string(EquipInfo.getEquipAttack(item))));
  }
};

class ChangeEquipBag : public Page {
 public:
  ChangeEquipBag(const WearPlace& place, int treasureCell) : Page("通用背包"), place(place), cell(treasureCell) {
    // The treasure positions are taken as one unbroken range, so the order of the position values
    // matters here. Only the title depends on this.
    const bool ofTreasures =
        place.location == LocationType::EQUIP && place.position >= EQUIP_POS_SPERING && place.position <= EQUIP_POS_FACE;
    writeDrawn(*this, "title", ofTreasures ? "更换宝物" : "更换装备", {ofTreasures ? "beibao/baowu" : "beibao/zhungbei"});
    onTap("close", Sound::close, [this] { close(); });
    listen(itemsChanged, [this] { update(); });
    update();
  }
  void update() override {
    const Items wearable = wearableAt(place, cell);
    if (wearable.empty()) return close();
    list("pieces").renew<PieceRow>(wearable, {.gap = 8, .perLine = 2}, cell);
  }

 private:
  const WearPlace place;
  const int cell;
};

Slot<ChangeEquipBag> page{[] { return UI_ChangeEquipBag({LocationType::EQUIP, EQUIP_POS_WEAPON}); }};

}  // namespace

// An empty result means that no page was opened. The player gets a message about it only when a
// treasure cell was asked for.
NodeRef UI_ChangeEquipBag(const WearPlace& place, int treasureCell) {
  if (!wearableAt(place, treasureCell).empty()) return page.open(place, treasureCell);
  if (treasureCell) PushMsg("暂无可穿戴的宝物");
  return {};
}
