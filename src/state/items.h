// The player's items: what lies in his bag, and what he, his mount and his fight soul wear. An ItemRecord is
// a copy of what the server told last; it stays as it is when the item is used or sold.
#pragma once
#include <array>
#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/event.h"
#include "base/request_end.h"
#include "base/tables.h"
#include "state/attributes.h"

// Values of the item table's "类型|dwType".
enum ItemType {
  ITEM_TYPE_EQUIP = 1,  // treasures too
  ITEM_TYPE_DRUG = 2,
  ITEM_TYPE_MATERIAL = 3,
  ITEM_TYPE_RESOURCE = 4,   // stands for money and the like
  ITEM_TYPE_TREASURE = 10,  // a chest
  ITEM_TYPE_SUIT = 11,      // a god suit
  ITEM_TYPE_FRAGMENT = 12,
  ITEM_TYPE_CALLBOSS = 15,  // calls a boss
  ITEM_TYPE_MOUNTEQUIP = 20,
  ITEM_TYPE_FIGHTSOUL = 21,
  ITEM_TYPE_FOUREQUIP = 22,
  ITEM_TYPE_OPTION_BOX = 25,  // the player chooses what lies in it
  ITEM_TYPE_INSCRIPTION = 27,
};

// Where the hero wears equipment.
enum EquipPos {
  EQUIP_POS_WEAPON = 0,
  EQUIP_POS_NECK = 1,
  EQUIP_POS_WRIST = 2,
  EQUIP_POS_RING = 3,
  EQUIP_POS_SUIT = 4,
  EQUIP_POS_HEAD = 5,
  EQUIP_POS_BELT = 6,
  EQUIP_POS_SHOES = 7,
  EQUIP_POS_SPERING = 8,
  EQUIP_POS_GOD = 9,
  EQUIP_POS_MEDAL = 10,
  EQUIP_POS_JADE = 11,
  EQUIP_POS_SHIELD = 12,
  EQUIP_POS_FACE = 13,
  EQUIP_POS_AMULET = 15,
  EQUIP_POS_CHEST = 16,
  EQUIP_POS_SHOULDER = 17,
  EQUIP_POS_KNEE = 18,
};
struct PositionNames {
  std::string_view operator[](int position) const;
};
inline constexpr PositionNames EquipPosString;

enum class LocationType { EQUIP = 1, BAG, KINGCAST, MOUNT, FIGHT_SOUL, FOUR_EQUIP, PEAKEQUIP, WAREHOUSE, TREASURE_CELL };
// Where a kind of item is worn, and at which of the positions there; nothing for what can't be worn.
struct WearPlace {
  LocationType location;
  int position;
  auto operator<=>(const WearPlace&) const = default;
};
std::optional<WearPlace> placeOf(int baseId);

struct ItemRecord {
  std::int64_t i64ItemID = 0;  // names this one item for ever; 0: an item of the tables that nobody holds
  int dwBaseID = 0;            // row of the item tables
  int dwCount = 1;
  LocationType btLocation = LocationType::BAG;
  int EatLevel = 0;  // above 0: a gold weapon
  bool onStall = false;
  int btIndex = 0;  // the treasure cell that it is worn in
  std::int64_t _suit = 0;  // its extreme attribute: type * 100000 + value
  int _Parm8 = 0;          // how far a piece of the king's has been awakened; such a piece is no material
  int _Parm4 = 0, _Parm5 = 0;  // of an inscription: energy gathered for its next level, and its level
  // What else the server keeps of it, from 1 on. [1]: when it expires, in the server's seconds.
  static constexpr std::int64_t never = 2'000'000'000;
  std::array<std::int64_t, 2> dwLuaData{0, never};
  bool operator==(const ItemRecord&) const = default;
};
using Items = std::vector<ItemRecord>;
bool isWorn(const ItemRecord&);
bool expires(const ItemRecord&);     // one day, or it has
bool hasExpired(const ItemRecord&);  // such a thing is of no more use

inline const Table mydb_optionsbox_tbl{"optionsbox"};  // by box; what it offers each class, "701002-5|702002-10"

// Any item, where it lies, how far its position has been brought, or the size of the bag.
inline Event<> itemsChanged;

// --- Kinds of items, by their row
std::string itemName(int baseId);           // as shown: without what stands behind "_"
std::string_view itemColour(int baseId);    // that of its quality, for markup
int itemType(int baseId);                   // an ItemType
int typeOrder(int baseId);                  // where its type stands in the bag; what the table doesn't name is 0
Items inBagOrder(Items);                    // by these places; what is worn goes before its like
std::string_view positionName(int baseId);  // where it is worn, mount and fight soul included
bool CheckISGodWeapon(const ItemRecord&);   // a gold weapon, with a name of its own
std::string itemName(const ItemRecord&);
std::string_view itemColour(const ItemRecord&);

enum class PackageType { Bag = 1, WareHouse = 2 };

struct Package {
  std::optional<ItemRecord> getItemBy64id(std::int64_t id) const;     // worn or in the bag
  std::optional<ItemRecord> getBagItemBy64id(std::int64_t id) const;  // only in the bag
  int getBagItemNumNotInBaiTan(int baseId) const;                     // without those put up on the stall
  int getBagItemNumNotInBaiTanWithoutTimeOut(int baseId) const;  // and without expired and awakened ones

  Items getUsable(int baseId) const;  // neither put up on the stall nor expired

  Items getBagGoodsList() const;        // all that is neither equipment nor treasure nor fragment
  Items getBagNormalEquipList() const;  // what the hero wears, treasures aside
  Items getBagMountEquipList() const;
  Items getBagFightSoulEquipList() const;
  // Special rings, artefacts, medals, jade, shields and face guards: of one position, or all.
  Items getBagTreasureList(std::optional<EquipPos> = {}) const;
  Items getTreasureList(EquipPos) const;  // the worn ones too

  Items getBagList() const;  // all of it
  Items getWareHouseList() const;

  int getBagUsedGridNum() const;
  int getOpenGridNum(PackageType) const;
  int getTotalGridNum(PackageType) const;  // when the player has opened them all
  // The next slots that he can buy. None when he has them all.
  struct Expansion {
    int slots = 0, ingots = 0;
  };
  Expansion getNextExpansion(PackageType) const;
  void buyNextExpansion(PackageType) const;

  enum Category { none, item, equipment, fragment, treasure };
  Category getItemType(int baseId) const;
  std::vector<int> getItemsFromDBEquip(EquipPos) const;  // every item of the tables that is worn there
  int getComposeNeedCount(int fragmentBaseId) const;
  std::optional<ItemRecord> getGoldBaseEquip(int baseId) const;  // the best in the bag that can be gilded

  Sent useItem(std::int64_t id, int count = 1) const;
  bool useOneOf(int baseId) const;  // from whichever stack; false: the bag holds none that can still be used
};
inline constexpr Package PackageInfo;

struct Equipment {
  std::optional<ItemRecord> getWearedEquipByPos(int position, LocationType = LocationType::EQUIP) const;
  // What the hero, his mount or his fight soul wears where this item would go.
  std::optional<ItemRecord> wornInPlaceOf(int baseId) const;
  // Also of a piece that nobody holds.
  Attributes attributesOf(const ItemRecord&) const;
  std::int64_t getEquipAttack(const ItemRecord&) const;
  // Markup in the item's colour, cut to so many characters.
  std::string getItemNameBy64id(std::int64_t id, int length, int size = 22) const;
  std::map<int, int> getFragData() const;  // how many fragments are held, by their row

  bool isNormalEquip(const ItemRecord&) const;  // worn on the body, and no treasure
  Items getPlayerWearedEquip() const;  // by the hero himself
  Items getWearedEquipNoTreasure() const;
  Items getWearedTrearureEquip(int position) const;  // in the treasure cells of a position
  Items getWearedFourEquipList() const;  // of the four symbols
  // What the hero could put on from his bag at a position, and the best of such a list.
  Items getCouldWearEquip(int position, LocationType = LocationType::EQUIP) const;
  std::optional<ItemRecord> chooseBestEquip(const Items&) const;
  bool hasEquipByPos(int position, LocationType location = LocationType::EQUIP) const {
    return !getCouldWearEquip(position, location).empty();
  }

  // What belongs to a position, whatever is worn there. 0 before the first step.
  int getIntensifyResult(int position, LocationType = LocationType::EQUIP) const;
  int getIntensifyResultMax(int position) const;
  Attributes getIntensifyAttrs(int position, int level) const;
  int getUpStarLvl(int position) const;

  // Battle patterns by their type: 1 for physical, 2 for tao, 3 for magic attacks.
  struct FiveLines {
    struct Pattern {
      int lv = 0, star = 0;
    };
    Pattern operator[](int type) const;
  } fiveLines;
};
inline constexpr Equipment EquipInfo;

struct FightScores {
  std::int64_t getFightScoreByItem64ID(std::int64_t id) const;  // of the player's items
};
inline constexpr FightScores FightScoreInfo;

// --- What the player does with them. The answer comes as itemsChanged.
Sent SendMsg_3_6(std::int64_t id, LocationType);  // wears it there, or puts it into the warehouse
Sent wearInCell(std::int64_t treasure, int cell);
void takeOff(std::int64_t id);                    // into the bag, from the warehouse too
void SendMsg_3_11(std::int64_t id, int count);  // takes some off a stack
void send_msg_3_21(int boxBaseId, int choice, int count);  // opens such boxes for the same choice, from 1
struct ChestItem {
  int itemid = 0, itemnum = 1;
};
inline Event<std::vector<ChestItem>> chestOpened;
enum class Raise { toTheTop = 0, oneLevel = 1 };
void intensifyBody(Raise);  // enhances all that he wears, for gold
void intensifyPosition(int position);
inline std::int64_t intensifyPrice(int level) { return 500 * std::int64_t{level}; }  // in gold, of reaching it
inline Event<std::int64_t, std::vector<int>> bodyIntensified;  // gold spent, 0: refused; positions that rose
bool IsIntensifyAll();                                         // there is nothing left to enhance
