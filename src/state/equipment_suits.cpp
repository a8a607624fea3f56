/*
 * Finds out which equipment suits the worn pieces form and what attributes they give, and does the
 * same for the strengthening of the whole body. A piece belongs to a suit through its required
 * level alone; wornOf() counts on this basis for both the best suit and the sum of attributes.
 */
#include "state/equipment_suits.h"

#include "base/classes.h"
#include "world/roles.h"

namespace {

const Table mydb_zhuangbeitaozhuang_tbl{"zhuangbeitaozhuang"};

TableRow suitOf(int baseId) {
  static const TableIndex suits(mydb_zhuangbeitaozhuang_tbl, {"需求等级"});
  // All pieces with the same required level share one suit, whatever their class or position.
  return suits(mydb_item_equip_tbl[baseId]["需求等级|nNeedLev"].integer());
}
bool belongs(int baseId, const TableRow& suit) { return int(suitOf(baseId).key()) == int(suit.key()); }

// The number of worn pieces of each suit, by the suit's row.
std::map<int, int> wornOf(const Items& worn) {
  std::map<int, int> count;
  for (const ItemRecord& item : worn)
    if (item.btLocation == LocationType::EQUIP && EquipInfo.isNormalEquip(item))
      if (const TableRow suit = suitOf(item.dwBaseID)) ++count[suit.key()];
  return count;
}

// The suit's piece for a position and the hero's class.
int pieceFor(const TableRow& suit, int position) {
  for (const int piece : PackageInfo.getItemsFromDBEquip(static_cast<EquipPos>(position))) {
    if (belongs(piece, suit) && isFor(mydb_item_base_tbl[piece]["职业类型|dwOccupation"], PlayerPool.getHero()->job))
      return piece;
  }
  return 0;
}

}  // namespace

EquipmentSuit getCurBestSuitList() {
  EquipmentSuit best;
  // The map runs through the suits by ascending row, so >= lets the higher row win a tie: with
  // three pieces each of rows 2 and 5, it is 5.
  for (const auto& [suit, worn] : wornOf(EquipInfo.getWearedEquipNoTreasure()))
    if (worn >= best.worn) best = {mydb_zhuangbeitaozhuang_tbl[suit], {}, worn};
  for (int position = EQUIP_POS_WEAPON; best.row && position <= EQUIP_POS_SHOES; ++position) {
    const std::optional<ItemRecord> worn = EquipInfo.getWearedEquipByPos(position);
    // A worn piece of the suit goes before one from the table. Positions without either are left
    // out, so an index in `pieces` is not a position.
    const int piece = worn && belongs(worn->dwBaseID, best.row) ? worn->dwBaseID : pieceFor(best.row, position);
    if (piece) best.pieces.push_back(piece);
  }
  return best;
}

Attributes suitStep(const TableRow& suit, int pieces) { return getAttrsByStr(suit[std::to_string(pieces) + "件属性"]); }
Attributes suitAttributes(const Items& worn) {
  Attributes sum;
  // Steps add up: if suitSteps has 2 and 4, four pieces earn both.
  for (const auto& [suit, count] : wornOf(worn))
    for (const int pieces : suitSteps)
      if (count >= pieces) sum += suitStep(mydb_zhuangbeitaozhuang_tbl[suit], pieces);
  return sum;
}

BodySteps bodySteps(int lowestLevel) {
  BodySteps steps;
  for (const TableRow step : mydb_qianghuashuxing_tbl) {
    const int level = levelOfBody(step);
    // The table needs no order: `next` is the lowest step above the level, `reached` the highest
    // not above it. With steps 10, 20 and 30, level 20 has reached 20, and 30 is next.
    if (level > lowestLevel && (!steps.next || level < levelOfBody(steps.next))) steps.next = step;
    if (level > 0 && level <= lowestLevel && level > levelOfBody(steps.reached)) steps.reached = step;
  }
  return steps;
}
int levelOfBody(const TableRow& step) { return step["全身强化等级"]; }
Attributes bodyBonus(const TableRow& step, int job) { return getAttrsByStr(step[columnOfClass("战士强化属性", job)]); }
