// What the hero makes of his treasures - special rings, artefacts, medals, jade, face guards and shields - and
// of his weapons.
#pragma once
#include <cstdint>
#include <optional>
#include <string_view>
#include <vector>

#include "base/event.h"
#include "base/request_end.h"
#include "state/items.h"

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

// A bond joins up to six treasures. Taking one of them apart counts for its slot; a slot is lit once that has
// happened as often as the bond's level asks.
struct TreasureBonds {
  static constexpr int slots = 6, highestLevel = 3;
  std::vector<int> GetAllFetterIds() const;
  std::vector<int> GetItems(int bond) const;  // by slot, which count from 1; the last ones may be missing
  int GetLevel(int bond) const;               // from 1
  int GetPlannedSpeed(int bond) const;        // how many slots are lit
  bool GetIsShine(int bond, int slot) const { return GetNum(bond, slot) >= GetLevel(bond); }
  int GetNum(int bond, int slot) const;
  bool isComplete(int bond) const { return GetLevel(bond) >= highestLevel && GetPlannedSpeed(bond) == slots; }
  bool isWanted(int bond, int slot) const;  // a treasure in the bag would light it
  bool IsAddRedTips(int bond) const;
  std::vector<std::int64_t> GetCanFJEquip(int bond) const;  // what would light its slots, and no more
};
inline constexpr TreasureBonds MagicWeapon;

// So many lit slots raise what a bond gives by a step; each level below its own has given all of them.
inline constexpr int bondTiers[] = {1, 2, 4, 5, 6};
// In hundredths of a percent. Attributes that are rates themselves rise by just so much, all others by that share.
std::int64_t bondGives(int bond, int level, int lit);

// Beside the treasure at each position the hero wears further ones, in cells that he unlocks.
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

inline Event<> treasuresChanged;  // bonds or cells

// A weapon in the bag becomes a gold weapon.
constexpr int dragonSteel = 801014;
std::optional<ItemRecord> weaponToGild(const TableRow& goldWeapon);  // the linked one first
// What he gets, and for how much steel: the row of the weapon that will be used up, or this one while he has none.
TableRow gildedAs(const TableRow& goldWeapon);
bool canGild(const TableRow& goldWeapon);
Sent SendMsg_20_74(std::int64_t weapon);  // gilds it
