#include "screens/kit/item_icon.h"

#include "base/screen.h"
#include "screens/items.h"

namespace {

constexpr int iconTag = 777;

std::string pieceOf(int quality) { return "slot." + std::to_string(std::clamp(quality, 0, 5)); }

}  // namespace

CItemIcon::CItemIcon() {
  tag = iconTag;
  setSize({side, side});
  const auto layer = [this](std::string_view piece) {
    Image& image = addNew<Image>();
    image.wear(piece);
    image.setSize(size());
    image.setPosition(centre());
    return &image;
  };
  layer("slot");
  picture = layer({});
  letter = &addNew<Label>();
  frame = layer({});
  arrow = layer({});
  number = &addNew<Label>();
  onTap([this] { tell(); });
}

void CItemIcon::setItemData(int baseId, std::optional<double> count) {
  setItemDataByCItem({.dwBaseID = baseId});
  setNumber(count ? returnNumerStr(*count) : "");
}

void CItemIcon::setItemDataByCItem(const ItemRecord& shown) {
  item = shown;
  const TableRow row = mydb_item_base_tbl[item.dwBaseID];
  const std::string name = itemName(item);
  picture->clear();
  picture->show("res/img/icon/" + row["物品图标|IconID"] + ".png");
  letter->setVisible(picture->path().empty());
  letter->write(g_LimitStrLength(name, 1, ""));
  frame->wear(pieceOf(row["道具阶数|nQuality"]));
  arrow->clear();
  setNumber(item.dwCount > 1 ? returnNumerStr(item.dwCount) : "");
}

void CItemIcon::setNumber(std::string_view markup) { number->write(markup); }

void CItemIcon::setFightValueUpOrDownIcon() {
  arrow->clear();
  if (!mydb_item_equip_tbl.has(item.dwBaseID)) return;
  const std::optional<ItemRecord> worn = EquipInfo.wornInPlaceOf(item.dwBaseID);
  const std::int64_t gain = EquipInfo.getEquipAttack(item) - (worn ? EquipInfo.getEquipAttack(*worn) : 0);
  if (gain != 0) arrow->wear(gain > 0 ? "arrow.up" : "arrow.down");
}

void CItemIcon::tell() const {
  const bool isEquipment = mydb_item_equip_tbl.has(item.dwBaseID);
  if (item.i64ItemID != 0)
    PushUI(isEquipment ? UI_equipMain(item) : UI_BagItem_GainAllBysItem(item));
  else
    PushUI(isEquipment ? UI_baseEquipMain(item.dwBaseID) : UI_BagItem_GainAll(item.dwBaseID));
}

CItemIcon& iconIn(NodeRef slot, float scale) {
  auto* icon = dynamic_cast<CItemIcon*>(slot->child(iconTag).get());
  if (!icon) icon = &slot->addNew<CItemIcon>();
  icon->setScale(scale);
  icon->setPosition(slot->centre());
  return *icon;
}
