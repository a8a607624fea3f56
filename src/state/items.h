// The hero's items: those in his bag and his warehouse, and those that he, his mount and his fight soul wear. An ItemRecord is a
// copy, and doesn't change when the item is used or sold.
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
  ITEM_TYPE_EQUIP = 1,  // also treasures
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
  ITEM_TYPE_OPTION_BOX = 25,  // a box whose content the player chooses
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
// Where items of a kind are worn. Empty if they can't be worn.
struct WearPlace {
  LocationType location;
  int position;
  auto operator<=>(const WearPlace&) const = default;
};
std::optional<WearPlace> placeOf(int baseId);

struct ItemRecord {
  std::int64_t i64ItemID = 0;  // the item's permanent id; 0: an example from the tables, which nobody holds
  int dwBaseID = 0;            // row of the item tables
  int dwCount = 1;
  LocationType btLocation = LocationType::BAG;
  int EatLevel = 0;  // above 0: a gold weapon
  bool onStall = false;
  int btIndex = 0;             // the treasure cell that it is worn in
  std::int64_t _suit = 0;      // extreme attribute: type * 100000 + value
  int _Parm8 = 0;              // awakening level of the king's equipment; above 0, the piece can't be used as material
  int _Parm4 = 0, _Parm5 = 0;  // of an inscription: energy gathered for its next level, and its level
  // Further values of the server, from index 1 on. [1]: when the item expires, in seconds since 1970.
  static constexpr std::int64_t never = 2'000'000'000;
  std::array<std::int64_t, 2> dwLuaData{0, never};
  bool operator==(const ItemRecord&) const = default;
};
using Items = std::vector<ItemRecord>;
bool isWorn(const ItemRecord&);
bool expires(const ItemRecord&);     // whether it has an expiry date, even if that has passed
bool hasExpired(const ItemRecord&);  // an expired item can't be used any more

inline const Table mydb_optionsbox_tbl{"optionsbox"};  // keyed by box; the choices for each class: "701002-5|702002-10"

// Items, resources, levels of equipment positions, or the size of the bag have changed.
inline Event<> itemsChanged;

// --- Kinds of items, by their row
std::string itemName(int baseId);           // as shown: without the part after "_"
std::string_view itemColour(int baseId);    // the colour of its quality, for markup
int itemType(int baseId);                   // an ItemType
int typeOrder(int baseId);                  // the place of its type in the order of the bag; 0: not in the table
Items inBagOrder(Items);                    // sorted by these places; within a type, worn equipment comes first
std::string_view positionName(int baseId);  // the position where it is worn, also on mounts and fight souls
bool CheckISGodWeapon(const ItemRecord&);   // whether it is a gold weapon, which has its own name
std::string itemName(const ItemRecord&);
std::string_view itemColour(const ItemRecord&);

enum class PackageType { Bag = 1, WareHouse = 2 };

struct Package {
  std::optional<ItemRecord> getItemBy64id(std::int64_t id) const;     // wherever it is
  std::optional<ItemRecord> getBagItemBy64id(std::int64_t id) const;  // only in the bag
  int getBagItemNumNotInBaiTan(int baseId) const;                     // without those on the hero's stall
  int getBagItemNumNotInBaiTanWithoutTimeOut(int baseId) const;       // and without expired and awakened ones

  Items getUsable(int baseId) const;  // neither on the stall nor expired nor awakened

  Items getBagGoodsList() const;        // neither equipment nor treasures nor fragments
  Items getBagNormalEquipList() const;  // equipment for the hero himself, without treasures
  Items getBagMountEquipList() const;
  Items getBagFightSoulEquipList() const;
  // Special rings, artefacts, medals, jade, shields and face guards: for one position, or all.
  Items getBagTreasureList(std::optional<EquipPos> = {}) const;
  Items getTreasureList(EquipPos) const;  // including worn ones

  Items getBagList() const;  // everything in the bag
  Items getWareHouseList() const;

  int getBagUsedGridNum() const;
  int getOpenGridNum(PackageType) const;
  int getTotalGridNum(PackageType) const;  // including those that can still be bought
  // The next slots that the player can buy. 0: he has all of them.
  struct Expansion {
    int slots = 0, ingots = 0;
  };
  Expansion getNextExpansion(PackageType) const;
  static Expansion expansionOf(PackageType, int open);  // of a bag with so many slots
  void buyNextExpansion(PackageType) const;

  enum Category { none, item, equipment, fragment, treasure };
  Category getItemType(int baseId) const;
  std::vector<int> getItemsFromDBEquip(EquipPos) const;  // all items of the tables that are worn there
  int getComposeNeedCount(int fragmentBaseId) const;
  std::optional<ItemRecord> getGoldBaseEquip(int baseId) const;  // the best one in the bag that can be gilded

  Sent useItem(std::int64_t id, int count = 1) const;
  bool useOneOf(int baseId) const;  // takes it from any stack; false: the bag holds none that can be used
};
inline constexpr Package PackageInfo;

struct Equipment {
  std::optional<ItemRecord> getWearedEquipByPos(int position, LocationType = LocationType::EQUIP) const;
  // The piece in whose place this item would be worn, by the hero, his mount or his fight soul.
  std::optional<ItemRecord> wornInPlaceOf(int baseId) const;
  // Works for examples from the tables, too.
  Attributes attributesOf(const ItemRecord&) const;
  std::int64_t getEquipAttack(const ItemRecord&) const;
  // The name as markup in the item's colour, cut to `length`.
  std::string getItemNameBy64id(std::int64_t id, int length, int size = 22) const;
  std::map<int, int> getFragData() const;  // the number of fragments in the bag, by their rows

  bool isNormalEquip(const ItemRecord&) const;  // whether it is worn on the body and isn't a treasure
  Items getPlayerWearedEquip() const;           // worn by the hero himself
  Items getWearedEquipNoTreasure() const;
  Items getWearedTrearureEquip(int position) const;  // in the treasure cells of a position
  Items getWearedFourEquipList() const;              // the equipment of the four symbols
  // The pieces in the bag that the hero can wear at a position, and the best one of such a list.
  Items getCouldWearEquip(int position, LocationType = LocationType::EQUIP) const;
  std::optional<ItemRecord> chooseBestEquip(const Items&) const;
  bool hasEquipByPos(int position, LocationType location = LocationType::EQUIP) const {
    return !getCouldWearEquip(position, location).empty();
  }

  // These levels belong to the position and stay when another piece is worn there. 0: none yet.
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
  std::int64_t getFightScoreByItem64ID(std::int64_t id) const;  // of one of the hero's items
};
inline constexpr FightScores FightScoreInfo;

// --- Requests, whose answers raise itemsChanged
Sent SendMsg_3_6(std::int64_t id, LocationType);  // wears the item there, or puts it into the warehouse
Sent wearInCell(std::int64_t treasure, int cell);
void takeOff(std::int64_t id);                             // puts a worn item into the bag, or one from the warehouse
void SendMsg_3_11(std::int64_t id, int count);             // moves `count` of them to a stack of their own
void send_msg_3_21(int boxBaseId, int choice, int count);  // opens boxes of one kind; choices count from 1
struct ChestItem {
  int itemid = 0, itemnum = 1;
};
inline Event<std::vector<ChestItem>> chestOpened;
enum class Raise { toTheTop = 0, oneLevel = 1 };
void intensifyBody(Raise);  // enhances everything that the hero wears, for gold
void intensifyPosition(int position);
inline std::int64_t intensifyPrice(int level) { return 500 * std::int64_t{level}; }  // of reaching this level, in gold
inline Event<std::int64_t, std::vector<int>> bodyIntensified;  // the gold spent, 0: refused; the positions enhanced
bool IsIntensifyAll();                                         // whether everything that the hero wears is fully enhanced
