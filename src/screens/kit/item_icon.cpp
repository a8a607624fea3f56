/*
 * Builds an icon from fixed layers once and then only changes what they show. Both ways of setting
 * an item end in setItemDataByCItem(), which keeps the record for the tap and for the comparison
 * with worn equipment, and resets number and arrow. So a caller sets the item first, and its own
 * number, stars or arrow afterwards. Stars and arrow share one image, and the later call replaces
 * the earlier one.
 */
#include "screens/kit/item_icon.h"

#include "base/classes.h"
#include "base/screen.h"
#include "engine/picture.h"
#include "engine/skin.h"
#include "engine/utf8.h"
#include "screens/items.h"
#include "state/at_hand.h"
#include "world/roles.h"

namespace {

// The constructor gives each icon this tag, and iconIn() finds the icon of a slot by it.
constexpr int iconTag = 777;

// The path of an item's picture. The operator may have drawn clothes separately for men and women.
std::string pictureOf(int item) {
  const std::string icon = mydb_item_base_tbl[item]["物品图标|IconID"] + ".png";
  const TableRow equipment = mydb_item_equip_tbl[item];
  if (equipment && equipment["装备部位|nEquipPos"] == EQUIP_POS_SUIT) {
    const char* const wearer = PlayerPool.getHero()->sex ? "male" : "female";
    const std::string worn = std::string("res/img/icon/") + wearer + "/equipIcon/" + icon;
    if (findPicture(worn)) return worn;
  }
  return "res/img/icon/" + icon;
}

// Qualities outside 0 to 5 take the nearest piece, so 7 gives "slot.5".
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
  // Two labels above each other make the letter look embossed.
  for (Label*& label : letter) {
    label = &addNew<Label>();
    label->setSize(size());
    label->setAlign(Align::centre);
    label->setVertical(Align::centre);
  }
  letter[0]->setPosition(0, side + 3.5f);
  letter[1]->setPosition(0, side + 5);
  frame = layer({});
  arrow = layer({});
  arrow->setSize({24, 24});
  arrow->setPosition(side - 14, side - 14);
  number = &addNew<Label>();
  number->setStyle({1, 20, {255, 255, 255, 255}});
  number->setSize({side - 10, 26});
  number->setAnchor({1, 0});  // on a small icon it grows from this corner
  number->setPosition(side - 5, 2);
  number->setAlign(Align::right);
  onTap([this] { tell(); });
}

void CItemIcon::setItemData(int baseId, std::optional<double> count) {
  // The record has no item id, so a tap opens the window for an item of the tables. The count must
  // be written after this call, which sets the number itself.
  setItemDataByCItem({.dwBaseID = baseId});
  setNumber(count ? returnNumerStr(*count) : "");
}

void CItemIcon::setItemDataByCItem(const ItemRecord& shown) {
  item = shown;
  const TableRow row = mydb_item_base_tbl[item.dwBaseID];
  const std::string path = pictureOf(item.dwBaseID);
  const bool drawn = findPicture(path) || standInFor(path);
  picture->show(drawn ? path : "");
  const Colour colour = rgbOf(itemColour(item));
  // Moves a colour channel two thirds of the way to white: 0 becomes 170, 90 becomes 200, and 255
  // stays.
  const auto lit = [](std::uint8_t part) { return static_cast<std::uint8_t>((part + 2 * 255) / 3); };
  letter[0]->setStyle({2, 42, colour});
  letter[1]->setStyle({2, 42, {lit(colour.r), lit(colour.g), lit(colour.b), 255}});
  const std::string name = itemName(item.dwBaseID);
  std::string_view behindFirst = name;
  if (!name.empty()) takeCharacter(behindFirst);
  // takeCharacter() has moved the view behind the first character, so the difference in length is
  // that character's bytes: 3 of the 6 in a name of two Chinese characters.
  for (Label* label : letter) label->write(drawn ? "" : name.substr(0, name.size() - behindFirst.size()));
  frame->wear(pieceOf(row["道具阶数|nQuality"]));
  frame->setLook(CheckISGodWeapon(item) ? Look::gold : Look::plain);
  arrow->clear();
  // setFightValueUpOrDownIcon() tints this image, and stars shown in it later would keep that
  // tint.
  arrow->setTint({255, 255, 255, 255});
  const int level = std::max(item._Parm5, item._Parm8);
  // A level takes precedence over the count.
  setNumber(level              ? markup(20, COLOR_RICH::BGold, "+" + std::to_string(level))
            : item.dwCount > 1 ? returnNumerStr(item.dwCount)
                               : "");
}

void CItemIcon::setNumber(std::string_view markup) {
  number->write(markup);
  // The number doesn't shrink with the icon, as far as there is room for it.
  const float room = number->size().width / std::max(number->textSize().width, 1.f);
  // At an icon scale of 0.75 the number wants 0.9 / 0.75 = 1.2. A text 50 wide in the label's 70
  // allows that, while one 65 wide stops at about 1.08. The inner clamp keeps the upper limit from
  // falling below 1, as std::clamp requires. The icon's scale must be set before the number.
  number->setScale(std::clamp(0.9f / scale().x, 1.f, std::clamp(room, 1.f, 1.25f)));
}

void CItemIcon::setStars(std::string_view picture) { arrow->show(picture); }

void CItemIcon::setFightValueUpOrDownIcon(bool showsWeaker) {
  arrow->clear();
  const TableRow row = mydb_item_equip_tbl[item.dwBaseID];
  if (!row || !isFor(row["需求职业|nJob"], PlayerPool.getHero()->job)) return;
  const std::optional<ItemRecord> worn = EquipInfo.wornInPlaceOf(item.dwBaseID);
  // With nothing worn in that place, the item's whole attack value counts as gain.
  const std::int64_t gain = EquipInfo.getEquipAttack(item) - (worn ? EquipInfo.getEquipAttack(*worn) : 0);
  // A stronger item gets its arrow only if the hero can wear it, a weaker one only if the caller
  // wants that. With 1200 against 1500 worn, the gain is -300 and the arrow points down.
  if (gain == 0 || !(gain > 0 ? canWear(item.dwBaseID) : showsWeaker)) return;
  arrow->wear(gain > 0 ? "arrow.up" : "arrow.down");
  arrow->setTint(gain > 0 ? Colour{130, 255, 120, 255} : Colour{255, 120, 100, 255});
}

void CItemIcon::tell() const {
  const bool isEquipment = mydb_item_equip_tbl.has(item.dwBaseID);
  if (item.i64ItemID != 0) PushUI(isEquipment ? UI_equipMain(item) : UI_BagItem_GainAllBysItem(item));
  else PushUI(isEquipment ? UI_baseEquipMain(item.dwBaseID) : UI_BagItem_GainAll(item.dwBaseID));
}

CItemIcon& iconIn(NodeRef slot, float scale) {
  auto* icon = dynamic_cast<CItemIcon*>(slot->child(iconTag).get());
  // The cast also gives null if the slot has no child with the tag. The new icon brings the tag
  // along, so the next call reuses it.
  if (!icon) icon = &slot->addNew<CItemIcon>();
  icon->setScale(scale);
  icon->setPosition(slot->centre());
  return *icon;
}
