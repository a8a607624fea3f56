/*
 * Keeps what the server tells about the hero's items, bag sizes and position levels in one store
 * per login, and answers questions from it. The message handlers at the top change the store and
 * then raise itemsChanged; the requests at the bottom only send, so nothing changes until an
 * answer comes. Most lists are copies filtered out of the store by itemsThat. Where an item is now
 * comes from its record, but where it can be worn comes from the tables through placeOf, and many
 * methods combine the two.
 */
#include "state/items.h"

#include <algorithm>
#include <span>

#include "base/colours.h"
#include "base/messages.h"
#include "base/per_login.h"
#include "base/request_end.h"
#include "base/server_clock.h"
#include "base/tables.h"
#include "base/text.h"
#include "proto/equipment.pb.h"
#include "state/amounts.h"
#include "state/at_hand.h"
#include "state/attribute_kinds.h"
#include "state/companions.h"
#include "state/cultivation.h"
#include "state/extreme_refine.h"
#include "state/gains.h"
#include "state/inscriptions.h"
#include "state/item_messages.h"
#include "state/king_equipment.h"
#include "state/known_rows.h"
#include "world/roles.h"

namespace {

const Table mydb_qianghuabuwei_tbl{"qianghuabuwei"};

struct Grids {
  int open = 0, total = 0;
};
struct Position {
  int intensify = 0;
  std::optional<int> intensifyMax;  // empty: the hero's level
};
// Items are keyed by their permanent id, so loops over them run in the order of ids. Grids and
// positions are also read with [], which adds an entry of zeros for a key that the server hasn't
// mentioned.
struct Holdings {
  std::map<std::int64_t, ItemRecord> items;
  std::map<PackageType, Grids> grids;
  std::map<WearPlace, Position> positions;
};
PerLogin<Holdings> held;

// Whether a message only tells what has changed of an item: then it lacks the item's row. If it contains nothing but the id, the
// item is gone.
bool isPart(const equipment::Item& told) {
  // With the id cleared, a serialized size above 0 means that some other field is set. A message
  // with nothing but the id therefore isn't a part, and no old values are carried over for it.
  equipment::Item rest = told;
  rest.clear_i64itemid();
  return !told.has_dwbaseid() && rest.ByteSizeLong() > 0;
}

const On<equipment::Items> itemsTold{[](const equipment::Items& told) {
  *bagTold = *bagTold || told.all() || !told.items().empty();
  // A full list replaces the store. The old counts are lost here without being subtracted, so the
  // differences gathered below make sense only for partial messages.
  if (told.all()) held->items.clear();
  std::map<int, std::int64_t> changes;  // by the items' rows
  for (const equipment::Item& news : told.items()) {
    // The count starts at 0 instead of the record's default of 1, so that a message with only the
    // id leaves nothing to keep.
    ItemRecord item{.dwCount = 0};
    if (const auto before = held->items.find(news.i64itemid()); before != held->items.end()) {
      // The old count is subtracted here and the new one added below. A stack that shrinks from 5
      // to 3 gives -5 + 3 = -2. If an item turns into another row, the old row loses its count and
      // the new row gains it.
      changes[before->second.dwBaseID] -= before->second.dwCount;
      // The old record must be copied before the erase, which invalidates the iterator.
      if (isPart(news)) item = before->second;
      held->items.erase(before);
    }
    item = readItem(news, item);
    // An item that is used up or has no row isn't stored again. Its subtracted count stays in the
    // changes, so its loss is still reported.
    if (item.dwCount <= 0 || !item.dwBaseID) continue;
    held->items[item.i64ItemID] = item;
    changes[item.dwBaseID] += item.dwCount;
  }
  // Raised after the whole message has been applied, so that listeners never see half of a change,
  // such as a split stack with only one of its parts.
  itemsChanged();
  if (!told.all()) tellItemCounts(changes);
}};
const On<equipment::Grids> gridsTold{[](const equipment::Grids& told) {
  // Only the numbers that the message contains are overwritten; the others keep their last value.
  auto& grids = held->grids[PackageType{told.bagtype()}];
  if (told.has_open()) grids.open = countOf(told.open());
  if (told.has_total()) grids.total = countOf(told.total());
  itemsChanged();
}};
const On<equipment::Positions> positionsTold{[](const equipment::Positions& told) {
  for (const equipment::Positions::Position& changed : told.positions()) {
    // A message without a location means the hero's body.
    const auto location = changed.has_location() ? LocationType{changed.location()} : LocationType::EQUIP;
    Position& position = held->positions[{location, changed.position()}];
    if (changed.has_intensify()) position.intensify = countOf(changed.intensify());
    if (changed.has_intensifymax()) position.intensifyMax = countOf(changed.intensifymax());
    // Star levels aren't kept in this store but with the other levels of the stars' function. Only
    // positions of the body have them, and the bounds keep the index within the places that the
    // rules know.
    if (changed.has_starlev() && location == LocationType::EQUIP && changed.position() >= 0 &&
        changed.position() < stars.rules.places)
      levelsOf(stars.rules.function)[changed.position()] = countOf(changed.starlev());
  }
  itemsChanged();
}};
// These values travel as the kind of a request and of its answer, so they have to match the
// protocol.
enum Intensifying { onePosition = 1, wholeBody = 2 };
const On<equipment::Intensified> intensified{[](const equipment::Intensified& told) {
  if (told.kind() != onePosition)  // for a single position, itemsChanged is enough
    bodyIntensified(told.usegold(), {told.poslist().begin(), told.poslist().end()});
}};
const On<equipment::ChestContent> contentTold{[](const equipment::ChestContent& told) {
  std::vector<ChestItem> items;
  for (const auto& item : told.items()) items.push_back({item.itemid(), countOf(item.itemnum())});
  // An answer without items raises no event, so listeners can count on at least one.
  if (!items.empty()) chestOpened(items);
}};

// Goes through the whole store and returns copies in the order of ids. An empty result is normal.
template <class Wanted>
Items itemsThat(Wanted wanted) {
  Items found;
  for (const auto& [id, item] : held->items)
    if (wanted(item)) found.push_back(item);
  return found;
}

bool inBag(const ItemRecord& item) { return item.btLocation == LocationType::BAG; }

// The record tells the location but not the position, which is looked up in the tables. The first
// match in the order of ids is returned.
std::optional<ItemRecord> wornAt(WearPlace place) {
  for (const auto& [id, item] : held->items)
    if (item.btLocation == place.location)  // not placeOf(): a king's piece can be worn among ordinary equipment
      if (const std::optional<WearPlace> own = placeOf(item.dwBaseID); own && own->position == place.position) return item;
  return {};
}

template <class Wanted>
Items equipmentInBag(Wanted worn) {
  // The test of the category must come before the dereference: getItemType answers equipment only
  // if placeOf has found a place.
  return itemsThat([&worn](const ItemRecord& item) {
    return inBag(item) && PackageInfo.getItemType(item.dwBaseID) == Package::equipment && worn(placeOf(item.dwBaseID)->location);
  });
}

Items treasures(std::optional<EquipPos> position, bool wornToo) {
  // Items in the warehouse are left out even with wornToo, as isWorn doesn't count them. As above,
  // the category test makes sure that placeOf has a value on the last line.
  return itemsThat([=](const ItemRecord& item) {
    if (!inBag(item) && !(wornToo && isWorn(item))) return false;
    if (PackageInfo.getItemType(item.dwBaseID) != Package::treasure) return false;
    return !position || placeOf(item.dwBaseID)->position == *position;
  });
}

}  // namespace

ItemRecord readItem(const equipment::Item& told, ItemRecord item) {
// Copies a field only if the message contains it, converted to the type of the record's field.
// This also serves the enum and the bool.
#define TAKE(field, accessor) \
  if (told.has_##accessor()) item.field = decltype(item.field)(told.accessor())
  TAKE(i64ItemID, i64itemid);
  TAKE(dwBaseID, dwbaseid);
  TAKE(dwCount, dwcount);
  TAKE(btLocation, btlocation);
  TAKE(EatLevel, eatlevel);
  TAKE(onStall, onstall);
  TAKE(btIndex, btindex);
  TAKE(_suit, _suit);
  TAKE(_Parm8, _parm8);
  TAKE(_Parm4, _parm4);
  TAKE(_Parm5, _parm5);
#undef TAKE
  // From here on the values just read are adjusted. The steps below look at the item's row and
  // levels, so they must follow the TAKE lines.
  item.dwCount = countOf(item.dwCount);
  item._Parm8 = knownLevel("juexing", item._Parm8, [&](int level) { return awakeningOf(item, level); });
  // inscriptionRow gets the distance from the item's own level, not the level itself: if 3 was
  // told and level 2 is tried, it gets -1. This works because _Parm5 is assigned only after
  // knownLevel has returned.
  item._Parm5 = knownLevel("mingwenattr", item._Parm5, [&](int level) { return inscriptionRow(item, level - item._Parm5); });
  // The server's values go to index 1 and up, and index 0 isn't written. With an array of two, at
  // most one value is taken and further ones are ignored. If the message has none, the expiry date
  // stays as it was.
  const int values = std::min(told.dwluadata_size(), static_cast<int>(item.dwLuaData.size()) - 1);
  std::copy_n(told.dwluadata().begin(), values, item.dwLuaData.begin() + 1);
  return item;
}

// Everything outside the bag and the warehouse counts as worn, including mounts' equipment and
// treasure cells.
bool isWorn(const ItemRecord& item) { return !inBag(item) && item.btLocation != LocationType::WAREHOUSE; }
// Examples from the tables have the id 0 and so never expire, whatever their data says.
bool expires(const ItemRecord& item) { return item.i64ItemID && item.dwLuaData[1] != ItemRecord::never; }
// An item has already expired in the very second of its date.
bool hasExpired(const ItemRecord& item) { return expires(item) && item.dwLuaData[1] <= server.clock(); }

// The order of the tests matters. Positions 20, 21 and 22 only say whose equipment it is, and the
// real slot is in another column: 20 with a mount slot of 3 gives MOUNT, 3. Positions 32 to 39
// belong to PEAKEQUIP only if the row demands a peak level; otherwise they go on to the remaining
// tests. A casting slot of 0 or more then takes precedence over the body.
std::optional<WearPlace> placeOf(int baseId) {
  const TableRow row = mydb_item_equip_tbl[baseId];
  if (!row) return {};
  const int position = row["装备部位|nEquipPos"];
  if (position == 20) return WearPlace{LocationType::MOUNT, row["坐骑装备部位"]};
  if (position == 21) return WearPlace{LocationType::FIGHT_SOUL, row["斗魂装备部位"]};
  if (position == 22) return WearPlace{LocationType::FOUR_EQUIP, row["是否四项装备"]};
  constexpr int firstOfPeak = 32, lastOfPeak = 39;
  if (position >= firstOfPeak && position <= lastOfPeak && row["需求巅峰等级"] > 0)
    return WearPlace{LocationType::PEAKEQUIP, position};
  if (const int slot = row["铸造装备位"]; slot >= 0) return WearPlace{LocationType::KINGCAST, slot};
  return WearPlace{LocationType::EQUIP, position};
}

std::string itemName(int baseId) {
  // Row 0 skips this check, so "no item" isn't shown as an unknown one.
  if (baseId && !knowsRow(mydb_item_base_tbl, "item_base", baseId)) return "未知物品";  // the item is newer than the client
  return std::string(shownName(mydb_item_base_tbl[baseId]["物品名称|szName"]));
}
std::string itemName(const ItemRecord& item) {
  return CheckISGodWeapon(item) ? std::string(shownName(mydb_goldweapon_tbl[item.dwBaseID]["物品名称"]))
                                : itemName(item.dwBaseID);
}

std::string_view itemColour(int baseId) { return COLOR_RICH_QUALITY[mydb_item_base_tbl[baseId]["道具阶数|nQuality"]]; }
std::string_view itemColour(const ItemRecord& item) {
  return CheckISGodWeapon(item) ? COLOR_RICH::Yellow : itemColour(item.dwBaseID);
}

int itemType(int baseId) {
  const Cell type = mydb_item_base_tbl[baseId]["类型|dwType"];
  // A row without a type counts as equipment.
  return type.empty() ? ITEM_TYPE_EQUIP : int(type);
}

// Walks through the rows from 1 until the type turns up. The first row without a positive type
// ends the list, so the list must have no gaps: types after one wouldn't be found. If rows 1 to 3
// name the types 1, 20 and 2, type 20 gets place 2.
int typeOrder(int baseId) {
  const int type = itemType(baseId);
  for (int place = 1;; ++place) {
    const int named = mydb_buynumcost_tbl[place]["道具类型排序"];
    if (named <= 0) return 0;
    if (named == type) return place;
  }
}

Items inBagOrder(Items items) {
  std::ranges::stable_sort(items, {}, [](const ItemRecord& item) {
    // Tuples are compared from left to right, and false sorts before true. Within a type, a worn
    // piece of row 300 thus precedes an unworn one of row 100. Items that can't be worn give
    // false, too. Equal items keep their order because the sort is stable; types that aren't
    // listed have place 0 and come first.
    return std::tuple(typeOrder(item.dwBaseID), placeOf(item.dwBaseID) && !isWorn(item), item.dwBaseID);
  });
  return items;
}

std::string_view PositionNames::operator[](int position) const {
  // The index is the EquipPos, so the order must match that enum. The blank at 14 holds the place
  // of the number that the enum skips.
  static constexpr std::string_view names[] = {"武器", "项链", "手镯", "戒指", "衣服", "头盔", "腰带", "鞋子", "特戒", "神器",
                                               "勋章", "玉佩", "护盾", "面甲", "",     "护符", "护胸", "护肩", "护膝"};
  return position >= 0 && position < int(std::size(names)) ? names[position] : "";
}

std::string_view positionName(int baseId) {
  constexpr std::string_view ofMounts[] = {"马鞍", "缰绳", "马镫", "蹄铁", "马铠", "马鞭"};
  constexpr std::string_view ofFightSouls[] = {"魂冠", "魂铠", "魂刃", "魂佩", "魂环", "魂印"};
  const std::optional<WearPlace> place = placeOf(baseId);
  if (!place) return "";
  const auto of = [&](std::span<const std::string_view> names) {
    // cmp_less compares by value without converting the sign, so a negative position counts as
    // smaller than the size and needs the second test.
    return std::cmp_less(place->position, names.size()) && place->position >= 0 ? names[place->position] : "";
  };
  switch (place->location) {
    case LocationType::MOUNT: return of(ofMounts);
    case LocationType::FIGHT_SOUL: return of(ofFightSouls);
    case LocationType::FOUR_EQUIP:
    case LocationType::PEAKEQUIP: return mydb_item_base_tbl[baseId]["道具类型说明|Proptypedescription"];
    // The king's equipment also ends up here and uses the names for the hero's body.
    default: return EquipPosString[place->position];
  }
}

// Both conditions count. Callers rely on this to read the gold weapon table without asking whether
// the row exists.
bool CheckISGodWeapon(const ItemRecord& item) { return item.EatLevel > 0 && mydb_goldweapon_tbl.has(item.dwBaseID); }

std::optional<ItemRecord> Package::getItemBy64id(std::int64_t id) const {
  const auto found = held->items.find(id);
  return found == held->items.end() ? std::nullopt : std::optional(found->second);
}
std::optional<ItemRecord> Package::getBagItemBy64id(std::int64_t id) const {
  const std::optional<ItemRecord> found = getItemBy64id(id);
  return found && inBag(*found) ? found : std::nullopt;
}
int Package::getBagItemNumNotInBaiTan(int baseId) const {
  int count = 0;
  for (const auto& [id, item] : held->items)
    if (item.dwBaseID == baseId && inBag(item) && !item.onStall) count += item.dwCount;
  return count;
}
// Uses the same conditions as getUsable. If they differed, a count above 0 would no longer mean
// that useOneOf finds a stack.
int Package::getBagItemNumNotInBaiTanWithoutTimeOut(int baseId) const {
  int count = 0;
  for (const auto& [id, item] : held->items)
    if (item.dwBaseID == baseId && inBag(item) && isMaterial(item)) count += item.dwCount;
  return count;
}

Items Package::getUsable(int baseId) const {
  return itemsThat([baseId](const ItemRecord& item) { return item.dwBaseID == baseId && inBag(item) && isMaterial(item); });
}

Items Package::getBagGoodsList() const {
  // Here item is the category of that name, which is why the record is called found.
  return itemsThat([this](const ItemRecord& found) { return inBag(found) && getItemType(found.dwBaseID) == item; });
}
Items Package::getBagNormalEquipList() const {
  // Only mounts and fight souls are excluded, so pieces for KINGCAST, FOUR_EQUIP and PEAKEQUIP are
  // in this list as well.
  return equipmentInBag([](LocationType by) { return by != LocationType::MOUNT && by != LocationType::FIGHT_SOUL; });
}
Items Package::getBagMountEquipList() const {
  return equipmentInBag([](LocationType by) { return by == LocationType::MOUNT; });
}
Items Package::getBagFightSoulEquipList() const {
  return equipmentInBag([](LocationType by) { return by == LocationType::FIGHT_SOUL; });
}
Items Package::getBagTreasureList(std::optional<EquipPos> position) const { return treasures(position, false); }
Items Package::getTreasureList(EquipPos position) const { return treasures(position, true); }

Items Package::getBagList() const { return itemsThat(inBag); }
Items Package::getWareHouseList() const {
  return itemsThat([](const ItemRecord& item) { return item.btLocation == LocationType::WAREHOUSE; });
}

int Package::getBagUsedGridNum() const {
  // Each record fills one slot, however many items are stacked in it.
  return static_cast<int>(std::ranges::count_if(held->items, [](const auto& entry) { return inBag(entry.second); }));
}
int Package::getOpenGridNum(PackageType type) const { return held->grids[type].open; }
int Package::getTotalGridNum(PackageType type) const { return held->grids[type].total; }

Package::Expansion Package::getNextExpansion(PackageType type) const { return expansionOf(type, getOpenGridNum(type)); }
// Offers are found by the present number of slots together with the kind of bag: the row for the
// current size describes the next purchase. The table and its index are built at the first call
// and kept.
Package::Expansion Package::expansionOf(PackageType type, int open) {
  static const Table offers{"bag"};
  static const TableIndex next(offers, {"背包数量|BagCount", "背包类型|BagType"});
  const TableRow row = next(open, static_cast<int>(type));
  return {row["单次扩充数量|AddCount"], row["消耗元宝|Cost"]};
}
void Package::buyNextExpansion(PackageType type) const {
  equipment::stQueryBuyGrid query;
  query.set_bagtype(static_cast<int>(type));
  query.set_gridindex(0);
  send(query);
}

// Fragments are recognised by their type, before any place is looked up. Without a place, it is a
// plain item. Treasures are positions 8 to 13 on the body; an amulet at 15 is equipment, and so is
// a piece with such a position number at another location. The value none is never returned.
Package::Category Package::getItemType(int baseId) const {
  if (itemType(baseId) == ITEM_TYPE_FRAGMENT) return fragment;
  const std::optional<WearPlace> place = placeOf(baseId);
  if (!place) return item;
  const bool onBody = place->location == LocationType::EQUIP;
  return onBody && place->position >= EQUIP_POS_SPERING && place->position <= EQUIP_POS_FACE ? treasure : equipment;
}

std::vector<int> Package::getItemsFromDBEquip(EquipPos position) const {
  static const TableIndex byPosition(mydb_item_equip_tbl, {"装备部位|nEquipPos"});
  std::vector<int> found;
  for (const TableRow& row : byPosition.all(position)) found.push_back(row.key());
  return found;
}
int Package::getComposeNeedCount(int fragmentBaseId) const { return mydb_item_base_tbl[fragmentBaseId]["合成所需数量"]; }

std::optional<ItemRecord> Package::getGoldBaseEquip(int baseId) const {
  const Items found = itemsThat([baseId](const ItemRecord& item) {
    // An EatLevel of 0 leaves out pieces that are already gold weapons.
    return item.dwBaseID == baseId && inBag(item) && isMaterial(item) && item.EatLevel == 0;
  });
  return EquipInfo.chooseBestEquip(found);
}

Sent Package::useItem(std::int64_t id, int count) const {
  equipment::UseItem use;
  use.set_i64itemid(id);
  use.set_count(count);
  const Sent sent = send(use);
  // The row is looked up now and kept for the callback, since the last piece may have left the
  // store by the time the request ends. itemUsed is raised only if the server answered. For an id
  // that isn't in the store, the request is still sent, but no event follows.
  if (const std::optional<ItemRecord> item = getItemBy64id(id))
    sent.whenEnded([used = item->dwBaseID](bool answered) {
      if (answered) itemUsed(used);
    });
  return sent;
}

// Takes the usable stack with the lowest id. True means that a request was sent, not that the
// server has accepted it.
bool Package::useOneOf(int baseId) const {
  const Items usable = getUsable(baseId);
  if (!usable.empty()) useItem(usable[0].i64ItemID);
  return !usable.empty();
}

std::optional<ItemRecord> Equipment::getWearedEquipByPos(int position, LocationType location) const {
  return wornAt({location, position});
}
std::optional<ItemRecord> Equipment::wornInPlaceOf(int baseId) const {
  const std::optional<WearPlace> place = wearPlaceOf(baseId);
  return place ? wornAt(*place) : std::nullopt;
}
// Adds up the row's basic attributes, those of the gold weapon and the extreme attribute. Kinds
// that occur in several sources are summed: 100 from the row and 30 from the gold weapon give 130.
Attributes Equipment::attributesOf(const ItemRecord& item) const {
  Attributes attributes = getAttrsByStr(mydb_item_equip_tbl[item.dwBaseID]["基础属性"]);
  if (CheckISGodWeapon(item))
    for (const auto& [type, value] : getAttrsByStr(mydb_goldweapon_tbl[item.dwBaseID]["属性"])) attributes[type] += value;
  // A type of 0 means that the piece has no extreme attribute.
  if (const auto [type, value] = extremeAttribute(item); type) attributes[type] += value;
  return attributes;
}
std::int64_t Equipment::getEquipAttack(const ItemRecord& item) const {
  // A piece counts as for the class that gets most from it, also where a hero of another class looks at it.
  const Attributes attributes = attributesOf(item);
  const std::int64_t power = std::max({powerFor(0, attributes), powerFor(1, attributes), powerFor(2, attributes)});
  // The power from awakening is a fixed number in the table, not an attribute, so it is added
  // after the best class has been chosen.
  return power + awakeningOf(item, item._Parm8)["词缀战斗力"].integer();
}
std::string Equipment::getItemNameBy64id(std::int64_t id, int length, int size) const {
  const std::optional<ItemRecord> item = PackageInfo.getItemBy64id(id);
  // The name is cut before the markup is put around it, so that the cut can't damage the markup.
  return item ? markup(size, itemColour(*item), g_LimitStrLength(itemName(*item), length)) : "";
}
std::map<int, int> Equipment::getFragData() const {
  std::map<int, int> fragments;
  // Adds up all stacks of a row in the bag, including those on the stall and expired ones.
  for (const auto& [id, item] : held->items)
    if (inBag(item) && itemType(item.dwBaseID) == ITEM_TYPE_FRAGMENT) fragments[item.dwBaseID] += item.dwCount;
  return fragments;
}

bool Equipment::isNormalEquip(const ItemRecord& item) const {
  const std::optional<WearPlace> place = placeOf(item.dwBaseID);
  // Only positions 0 to 7 pass. This excludes the treasures, but also the pieces at 15 to 18, from
  // amulet to knee.
  return place && (place->location == LocationType::EQUIP || place->location == LocationType::KINGCAST) &&
         place->position <= EQUIP_POS_SHOES;
}
Items Equipment::getPlayerWearedEquip() const {
  return itemsThat([](const ItemRecord& item) { return item.btLocation == LocationType::EQUIP; });
}
Items Equipment::getWearedEquipNoTreasure() const {
  return itemsThat([this](const ItemRecord& item) { return item.btLocation == LocationType::EQUIP && isNormalEquip(item); });
}
Items Equipment::getWearedTrearureEquip(int position) const {
  // Several cells can hold treasures of the same position, hence a list. Which cell each one is in
  // is told by its btIndex.
  return itemsThat([position](const ItemRecord& item) {
    const std::optional<WearPlace> place = placeOf(item.dwBaseID);
    return item.btLocation == LocationType::TREASURE_CELL && place && place->position == position;
  });
}
Items Equipment::getWearedFourEquipList() const {
  return itemsThat([](const ItemRecord& item) { return item.btLocation == LocationType::FOUR_EQUIP; });
}
Items Equipment::getCouldWearEquip(int position, LocationType location) const {
  // Everything that keeps a piece from being put on is tested here, and hasEquipByPos relies on
  // it: it only asks whether this list is empty.
  return itemsThat([&](const ItemRecord& item) {
    if (!inBag(item) || !isAtHand(item)) return false;
    if (wearPlaceOf(item.dwBaseID) != WearPlace{location, position} || wearsInAnotherCell(item)) return false;
    return isBorne(item.dwBaseID) && canWear(item.dwBaseID);
  });
}
std::optional<ItemRecord> Equipment::chooseBestEquip(const Items& items) const {
  // Among equally strong pieces the first of the list wins. An empty list gives no piece.
  const auto best = std::ranges::max_element(items, {}, [this](const ItemRecord& item) { return getEquipAttack(item); });
  return best == items.end() ? std::nullopt : std::optional(*best);
}
int Equipment::getIntensifyResult(int position, LocationType location) const {
  return held->positions[{location, position}].intensify;
}
int Equipment::getIntensifyResultMax(int position) const {
  // Without a limit from the server, the hero's level is the limit. The argument of value_or is
  // evaluated in either case, so the hero is read even when a limit is known.
  return held->positions[{LocationType::EQUIP, position}].intensifyMax.value_or(PlayerPool.getHero()->dwLevel);
}
Attributes Equipment::getIntensifyAttrs(int position, int level) const {
  Attributes attributes = classAttributes(mydb_qianghuabuwei_tbl[position]);  // of one level
  // The table holds the gain of a single level, and the gain grows evenly: 12 per level makes 60
  // at level 5. Level 0 gives zeros.
  for (auto& [type, value] : attributes) value *= level;
  return attributes;
}
int Equipment::getUpStarLvl(int position) const { return stars.level(position); }
Equipment::FiveLines::Pattern Equipment::FiveLines::operator[](int type) const {
  // Types count from 1, but the places of the rules from 0, so type 1 reads place 0.
  const TableRow step = battlePatterns.rules.row(type - 1, battlePatterns.level(type - 1));
  return {step["等级"], step["星级"]};
}
bool IsIntensifyAll() {
  // True also if the hero wears no normal equipment at all, as all_of holds for an empty list. A
  // level above the maximum counts as complete.
  return std::ranges::all_of(EquipInfo.getWearedEquipNoTreasure(), [](const ItemRecord& item) {
    const int position = placeOf(item.dwBaseID)->position;
    return EquipInfo.getIntensifyResult(position) >= EquipInfo.getIntensifyResultMax(position);
  });
}

std::int64_t FightScores::getFightScoreByItem64ID(std::int64_t id) const {
  const std::optional<ItemRecord> item = PackageInfo.getItemBy64id(id);
  // An id that isn't in the store, such as that of an item just sold, scores 0.
  return item ? EquipInfo.getEquipAttack(*item) : 0;
}

Sent SendMsg_3_6(std::int64_t id, LocationType location) {
  equipment::Wear wear;
  wear.set_i64itemid(id);
  wear.set_location(static_cast<int>(location));
  return send(wear);
}
Sent wearInCell(std::int64_t treasure, int cell) {
  equipment::Wear wear;
  wear.set_i64itemid(treasure);
  wear.set_location(static_cast<int>(LocationType::TREASURE_CELL));
  // LocationType names only the group of cells; the index chooses the cell within it.
  wear.set_btindex(cell);
  return send(wear);
}
void takeOff(std::int64_t id) {
  equipment::TakeOff off;
  off.set_i64itemid(id);
  send(off);
}
void intensifyBody(Raise raise) {
  equipment::Intensify request;
  request.set_kind(wholeBody);
  request.set_mode(static_cast<int>(raise));
  send(request);
}

void intensifyPosition(int position) {
  equipment::Intensify request;
  // The answer to this kind doesn't raise bodyIntensified. Whoever waits for the result has to
  // listen to itemsChanged.
  request.set_kind(onePosition);
  request.set_position(position);
  send(request);
}

void SendMsg_3_11(std::int64_t id, int count) {
  equipment::Split split;
  split.set_i64itemid(id);
  split.set_count(count);
  send(split);
}
void send_msg_3_21(int boxBaseId, int choice, int count) {
  equipment::ChooseFromBox choose;
  choose.set_dwbaseid(boxBaseId);
  choose.set_index(choice);
  choose.set_count(count);
  send(choose);
}
