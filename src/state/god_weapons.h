// Treasures (special rings, artefacts, medals, jade, face guards and shields), their bonds and cells; and gold weapons.
#pragma once
#include <cstdint>
#include <optional>
#include <string_view>
#include <vector>

#include "base/event.h"
#include "base/request_end.h"
#include "state/items.h"
#include "state/known_items.h"

struct TreasureKind {
  std::string_view name;
  EquipPos position;
};
inline constexpr TreasureKind treasureKinds[] = {{"特戒", EQUIP_POS_SPERING}, {"神器", EQUIP_POS_GOD},
                                                 {"勋章", EQUIP_POS_MEDAL},   {"玉佩", EQUIP_POS_JADE},
                                                 {"面甲", EQUIP_POS_FACE},    {"护盾", EQUIP_POS_SHIELD}};
std::vector<std::string_view> treasureKindNames();

inline const Table mydb_shenbingtujian_tbl{"shenbingtujian"}, mydb_shenbingtianqi_tbl{"shenbingtianqi"};
std::string treasurePicture(int baseId);

// A bond joins up to six treasures, each in a slot. Decomposing a treasure counts for its slot. The slot is lit once it has been
// counted as often as the bond's level says.
struct TreasureBonds {
  static constexpr int slots = 6, highestLevel = 3;
  std::vector<int> GetAllFetterIds() const;
  std::vector<int> GetItems(int bond) const;  // the treasures of slot 1, 2 and so on; fewer than six if the bond is smaller
  int GetLevel(int bond) const;               // from 1
  int GetPlannedSpeed(int bond) const;        // the number of lit slots
  bool GetIsShine(int bond, int slot) const { return GetNum(bond, slot) >= GetLevel(bond); }
  int GetNum(int bond, int slot) const;
  bool isComplete(int bond) const { return GetLevel(bond) >= highestLevel && GetPlannedSpeed(bond) == slots; }
  bool isWanted(int bond, int slot) const;  // whether the slot is dark and the bag holds its treasure
  bool IsAddRedTips(int bond) const;
  std::vector<std::int64_t> GetCanFJEquip(int bond) const;  // treasures in the bag for the dark slots, no more than needed
};
inline constexpr TreasureBonds MagicWeapon;

// The numbers of lit slots at which the bond's attribute rises by a step. Each completed level has given all these steps.
inline constexpr int bondTiers[] = {1, 2, 4, 5, 6};
// What the bond adds to its attribute, in hundredths of a percent: added to an attribute that is a rate itself, otherwise a share
// of the attribute.
std::int64_t bondGives(int bond, int level, int lit);

// Each position for a treasure also has cells, in which the hero can wear further treasures once they are unlocked.
struct TreasureCells {
  int count(EquipPos) const;
  bool isOpen(EquipPos, int cell) const;  // cells count from 1
  struct Price {
    int item = 0;
    std::int64_t count = 0;
  };
  Price price(EquipPos, int cell) const;
  bool canUnlockAny() const;
};
inline constexpr TreasureCells InsideMagicExtractInfo;
void send_msg_QueryUnlockTreasureCell(int position, int cell);

inline Event<> treasuresChanged;  // bonds or cells have changed

// Gilding turns a weapon in the bag into a gold weapon.
constexpr int dragonSteel = items::dragonSteel;
// Returns the weapon in the bag that would be gilded. One that the table links to this row comes first.
std::optional<ItemRecord> weaponToGild(const TableRow& goldWeapon);
// Returns the row with the result and the price in dragon steel: that of weaponToGild(), or the given one if there is no such
// weapon.
TableRow gildedAs(const TableRow& goldWeapon);
bool canGild(const TableRow& goldWeapon);
Sent SendMsg_20_74(std::int64_t weapon);  // gilds a weapon
