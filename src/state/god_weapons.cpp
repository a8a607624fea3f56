/*
 * Holds the bonds and open cells that the server has told, and answers from them, the tables and
 * the bag what is lit, wanted, affordable or ready to be gilded. Both kinds of state raise
 * treasuresChanged after they are stored, so listeners can ask at once. The requests at the end of
 * each part only send; they don't touch the stored state.
 */
#include "state/god_weapons.h"

#include <algorithm>
#include <array>
#include <map>
#include <set>

#include "base/messages.h"
#include "base/per_login.h"
#include "base/text.h"
#include "proto/dungeons.pb.h"
#include "state/at_hand.h"

namespace {

const Table mydb_baowutilian_tbl{"baowutilian"};
const TableIndex cellsOf(mydb_baowutilian_tbl, {"部位"}), cellRows(mydb_baowutilian_tbl, {"部位", "格子"});

struct Bond {
  int level = 1;
  std::array<int, TreasureBonds::slots> taken{};
};
// A bond that hasn't been told has no entry. GetLevel() then answers 1 and GetNum() 0, the same as
// a fresh Bond.
PerLogin<std::map<int, Bond>> bonds;
PerLogin<std::set<std::pair<int, int>>> openCells;  // position and cell

const OnRecord<dungeons::TreasureBonds> bondsTold{[](const dungeons::TreasureBonds& told) {
  for (const dungeons::TreasureBonds::Bond& bond : told.bonds()) {
    // Assigning a whole new Bond also resets its counts to 0, so slots that a shorter message
    // leaves out don't keep old numbers. Counts beyond the sixth are ignored.
    Bond& known = (*bonds)[bond.id()] = {std::clamp(bond.level(), 1, TreasureBonds::highestLevel)};
    const int slots = std::min(bond.taken_size(), TreasureBonds::slots);
    std::copy_n(bond.taken().begin(), slots, known.taken.begin());
  }
  treasuresChanged();
}};
const On<dungeons::TreasureCells> cellsTold{[](const dungeons::TreasureCells& told) {
  // Cells are only added here: a message that names one new cell leaves the others open.
  for (const dungeons::TreasureCells::Cell& cell : told.open()) openCells->insert({cell.ntype(), cell.npos()});
  treasuresChanged();
}};
const On<dungeons::WeaponGilded> gilded{[](const dungeons::WeaponGilded&) {}};  // nothing to do: the request's end tells the same

}  // namespace

std::vector<std::string_view> treasureKindNames() {
  std::vector<std::string_view> names;
  for (const TreasureKind& kind : treasureKinds) names.push_back(kind.name);
  return names;
}
std::string treasurePicture(int baseId) { return "res/img/shenqi/" + mydb_shenbingtujian_tbl[baseId]["宝物动态模型ID"] + ".png"; }

std::vector<int> TreasureBonds::GetAllFetterIds() const {
  std::vector<int> bonds;
  for (const TableRow bond : mydb_shenbingtianqi_tbl) bonds.push_back(bond.key());
  return bonds;
}
std::vector<int> TreasureBonds::GetItems(int bond) const {
  std::vector<int> items;
  // Ids that aren't positive are skipped and the later ones move up, so "5|0|7" gives slot 1 the
  // item 5 and slot 2 the item 7.
  const Cell ids = mydb_shenbingtianqi_tbl[bond]["物品ID|ItemID"];
  for (const Cell id : Split(ids, "|"))
    if (id > 0 && std::ssize(items) < slots) items.push_back(id);
  return items;
}
int TreasureBonds::GetLevel(int bond) const {
  const auto known = bonds->find(bond);
  return known == bonds->end() ? 1 : known->second.level;
}
int TreasureBonds::GetNum(int bond, int slot) const {
  const auto known = bonds->find(bond);
  return known == bonds->end() ? 0 : known->second.taken.at(slot - 1);
}
int TreasureBonds::GetPlannedSpeed(int bond) const {
  int lit = 0;
  for (int slot = 1; slot <= slots; ++slot) lit += GetIsShine(bond, slot);
  return lit;
}
// The slot must be one that GetItems() fills, since the index isn't checked. IsAddRedTips() keeps
// to this by stopping at the number of items.
bool TreasureBonds::isWanted(int bond, int slot) const {
  return !GetIsShine(bond, slot) && PackageInfo.getBagItemNumNotInBaiTanWithoutTimeOut(GetItems(bond)[slot - 1]) > 0;
}
bool TreasureBonds::IsAddRedTips(int bond) const {
  const int filled = static_cast<int>(GetItems(bond).size());
  for (int slot = 1; slot <= filled; ++slot)
    if (isWanted(bond, slot)) return true;
  return false;
}
std::vector<std::int64_t> TreasureBonds::GetCanFJEquip(int bond) const {
  const std::vector<int> items = GetItems(bond);
  std::vector<std::int64_t> found;
  std::array<int, slots> taken{};  // by slot, so that no treasure is wasted
  for (const ItemRecord& treasure : PackageInfo.getBagTreasureList()) {
    // An item that the bond names twice counts for its first slot only. If it isn't found, the
    // index equals the size of the list.
    const auto slot = std::ranges::find(items, treasure.dwBaseID) - items.begin();
    if (slot == std::ssize(items) || !isMaterial(treasure)) continue;
    // Counts the copies met so far on top of those already decomposed. At level 2 with one
    // decomposed, the first copy in the bag passes (1 + 0 < 2) and the second doesn't (1 + 1 < 2
    // fails).
    if (GetNum(bond, static_cast<int>(slot) + 1) + taken[slot]++ < GetLevel(bond)) found.push_back(treasure.i64ItemID);
  }
  return found;
}

// Level 2 with four lit slots reaches the tiers 1, 2 and 4, which makes 3 steps, plus 5 for the
// completed level: 8 times the value in the table. A third lit slot adds nothing, as there is no
// tier of 3.
std::int64_t bondGives(int bond, int level, int lit) {
  const auto steps = std::ranges::count_if(bondTiers, [lit](int pieces) { return lit >= pieces; });
  return (steps + std::ssize(bondTiers) * (level - 1)) * mydb_shenbingtianqi_tbl[bond]["属性值|AttrValue"].integer();
}

int TreasureCells::count(EquipPos position) const { return static_cast<int>(cellsOf.all(position).size()); }
bool TreasureCells::isOpen(EquipPos position, int cell) const { return openCells->contains({position, cell}); }
TreasureCells::Price TreasureCells::price(EquipPos position, int cell) const {
  const Cell text = cellRows(position, cell)["格子解锁消耗"];
  const Pieces pair = Split(text, "-");
  return {pair[0], pair[1]};
}
// Relies on the cells of a position being numbered from 1 without gaps. One closed cell with
// enough of its item in the bag is sufficient.
bool TreasureCells::canUnlockAny() const {
  return std::ranges::any_of(treasureKinds, [this](const TreasureKind& kind) {
    for (int cell = 1; cell <= count(kind.position); ++cell)
      if (const auto [item, needed] = price(kind.position, cell);
          !isOpen(kind.position, cell) && PackageInfo.getBagItemNumNotInBaiTanWithoutTimeOut(item) >= needed)
        return true;
    return false;
  });
}
void send_msg_QueryUnlockTreasureCell(int position, int cell) {
  dungeons::UnlockTreasureCell unlock;
  unlock.set_ntype(position);
  unlock.set_npos(cell);
  send(unlock);
}

// A link of 1 or less, or one to a row that the table lacks, counts as no link. If the linked
// weapon isn't in the bag, the row's own weapon is sought.
std::optional<ItemRecord> weaponToGild(const TableRow& goldWeapon) {
  const int linked = goldWeapon["是否关联"];
  const std::optional<ItemRecord> found =
      linked > 1 && mydb_goldweapon_tbl.has(linked) ? PackageInfo.getGoldBaseEquip(linked) : std::nullopt;
  return found ? found : PackageInfo.getGoldBaseEquip(goldWeapon.key());
}
TableRow gildedAs(const TableRow& goldWeapon) {
  const std::optional<ItemRecord> weapon = weaponToGild(goldWeapon);
  return weapon ? mydb_goldweapon_tbl[weapon->dwBaseID] : goldWeapon;
}
// The price comes from the row of the weapon that would really be used, so it can differ from the
// price in the given row.
bool canGild(const TableRow& goldWeapon) {
  const int held = PackageInfo.getBagItemNumNotInBaiTanWithoutTimeOut(dragonSteel);
  return weaponToGild(goldWeapon) && held >= gildedAs(goldWeapon)["数量"];
}
Sent SendMsg_20_74(std::int64_t weapon) {
  dungeons::GildWeapon gild;
  gild.set_i64itemid(weapon);
  return send(gild);
}
