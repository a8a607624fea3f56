/*
 * Works out what the king's pieces, their fusion, awakening and casting give and cost. Levels come
 * from fusion and kingCasting, and the matching steps from table rows. Overloads that take levels
 * can serve another character, while the shorter ones pass in the hero's. The lists of pieces to
 * awaken, split or cast start from kingPieces. Requests change no level here.
 */
#include "state/king_equipment.h"

#include <algorithm>

#include "base/globals.h"
#include "base/messages.h"
#include "base/screen_stack.h"
#include "base/text.h"
#include "proto/equipment.pb.h"
#include "state/amounts.h"
#include "state/at_hand.h"
#include "world/roles.h"

namespace {

const Table mydb_ronghe_tbl{"ronghe"}, mydb_zhuzao_tbl{"zhuzao"};
const TableIndex ronghe_tbl_index{mydb_ronghe_tbl, {"部位", "等级"}},
    juexing_table_index{mydb_juexing_tbl, {"装备ID", "觉醒等级"}}, zhuzao_tbl_index{mydb_zhuzao_tbl, {"部位", "等级"}};

// A column of these tables for a class. Its name ends with a word for the class.
std::string ofClass(const char* column, int job) {
  constexpr const char* classes[] = {"战", "法", "道"};
  // For job 1, 融合属性 becomes 融合属性法. A job outside 0 to 2 uses the nearest class's column.
  return std::string(column) + classes[std::clamp(job, 0, 2)];
}

// Boosts add up over the grades: 2 takes the first column, 3 the first two, 0 and 1 none. A grade
// above 4 would leave the array; kingGrade returns none.
int boostOf(const TableRow& row, int grade) {
  constexpr const char* boosts[] = {"圣属性增幅", "龙属性增幅", "至尊属性增幅"};
  int sum = 0;
  for (int i = 2; i <= grade; ++i) sum += int(row[boosts[i - 2]]);
  return sum;
}

// The attributes of a fusion level with a piece of this grade.
Attributes fusedAttributes(const TableRow& row, int job, int grade) {
  // The grade raises only the first set; the special attributes join after the scaling. With
  // boosts of 500 and 1,000, a value of 200 at grade 3 becomes 200 * 11,500 / 10,000 = 230.
  Attributes sum = getAttrsByStr(row[ofClass("融合属性", job)]);
  for (auto& [type, value] : sum) value = value * (10'000 + boostOf(row, grade)) / 10'000;
  return sum += getAttrsByStr(row[ofClass("特殊属性", job)]);
}

const On<equipment::Awakened> told{[](const equipment::Awakened& told) { PushMsg(told.errorcode()); }};

template <class Request>
Sent ask(const ItemRecord& item) {
  Request request;
  request.set_nitemi64id(item.i64ItemID);
  request.set_ntype(static_cast<int>(item.btLocation));
  return send(request);
}

// Lists ordinary equipment first, then the king's slots, then the bag. `wanted` is tested last, so
// it is asked only about king's pieces that are at hand.
template <class Wanted>
Items kingPieces(Wanted wanted) {
  Items found;
  for (const LocationType location : {LocationType::EQUIP, LocationType::KINGCAST})
    for (int position = 0; position < kingSlots; ++position)
      if (const auto worn = EquipInfo.getWearedEquipByPos(position, location)) found.push_back(*worn);
  std::ranges::copy(PackageInfo.getBagNormalEquipList(), std::back_inserter(found));
  std::erase_if(found, [&](const ItemRecord& item) { return !kingGrade(item.dwBaseID) || !isAtHand(item) || !wanted(item); });
  return found;
}

}  // namespace

const KingSlot kingSlotLooks[] = {{"王者神剑", "res/UIEditor/Ostrel/ronghe/shenjian.png", 45116},
                                  {"王者项链", "res/UIEditor/Ostrel/ronghe/xianglian.png", 45117},
                                  {"王者护腕", "res/UIEditor/Ostrel/ronghe/huwan.png", 45113},
                                  {"王者神戒", "res/UIEditor/Ostrel/ronghe/shenjie.png", 45114},
                                  {"王者圣衣", "res/UIEditor/Ostrel/ronghe/shengyi.png", 45120},
                                  {"王者圣盔", "res/UIEditor/Ostrel/ronghe/shengkui.png", 45115},
                                  {"王者腰带", "res/UIEditor/Ostrel/ronghe/yaodai.png", 45119},
                                  {"王者圣靴", "res/UIEditor/Ostrel/ronghe/shengxue.png", 45118}};

int kingGrade(int baseId) {
  constexpr int supreme = 4;
  return std::clamp(int(mydb_item_equip_tbl[baseId]["是否王者装备"]), 0, supreme);
}
std::optional<ItemRecord> kingPieceAt(int slot) { return EquipInfo.getWearedEquipByPos(slot, LocationType::KINGCAST); }
std::optional<ItemRecord> wornKingPiece(int position) {
  const std::optional<ItemRecord> worn = EquipInfo.getWearedEquipByPos(position);
  return worn && kingGrade(worn->dwBaseID) ? worn : kingPieceAt(position);
}
static bool isUnlocked(int slot, const LevelsOf& levels) { return kingCasting.level(levels, castStages + slot) >= ECKUPT_DONE; }

std::optional<WearPlace> wearPlaceOf(int baseId) { return wearPlaceOf(baseId, levelsOf); }
std::optional<WearPlace> wearPlaceOf(int baseId, const LevelsOf& levels) {
  const std::optional<WearPlace> own = placeOf(baseId);
  if (!own || own->location != LocationType::KINGCAST || isUnlocked(own->position, levels)) return own;
  return WearPlace{LocationType::EQUIP, mydb_item_equip_tbl[baseId]["装备部位|nEquipPos"]};
}

// Levels above the global highest count as missing even if the table has them. The attributes here
// carry no grade bonus; fusionGives and fusionTotal add that of the worn piece.
const Growing fusion{{
    .function = features::kingFusion,
    .places = kingSlots,
    .row = [](int position,
              int level) { return level <= globalValue(Global::highestFusion) ? ronghe_tbl_index(position, level) : TableRow(); },
    .gives = [](const TableRow& row, int job) { return fusedAttributes(row, job, 0); },
    .costs =
        [](const TableRow& row) {
          const int job = PlayerPool.getHero()->job;
          const std::string items = row[ofClass("融合消耗", job)];
          const Pieces choice = Split(items, "|");
          Cost cost{choice[0], row["消耗数量"].integer()};
          // Several items in the cell mean one for each class. With A|B|C and job 1, the cost is
          // B, with C and A as the others, so such a cell needs three entries.
          if (choice.size() > 1) cost = {choice[job], cost.needed, {choice[(job + 1) % 3], choice[(job + 2) % 3]}};
          return std::vector{cost};
        },
}};

Attributes fusionGives(int position, int level) {
  const std::optional<ItemRecord> worn = wornKingPiece(position);
  const TableRow row = fusion.rules.row(position, level);
  return row ? fusedAttributes(row, PlayerPool.getHero()->job, worn ? kingGrade(worn->dwBaseID) : 0) : Attributes();
}
int bondOf(int position, int grade) {
  const TableRow row = ronghe_tbl_index(position, std::max(1, fusion.level(position)));
  // The two sums differ by one column, the boost of this very grade; for grade 1 nothing remains.
  return boostOf(row, grade) - boostOf(row, grade - 1);
}
// True at levels 0, 10 and 20, so levels 1, 11 and 21 cost pieces.
bool fusesPieces(int position) { return fusion.level(position) % 10 == 0; }

// Of material, the smallest stacks come first. Of pieces, first those of other classes, and of each class the weakest.
std::vector<std::int64_t> fusionItems(int position) {
  const Cost cost = fusion.costs(position).at(0);
  Items found;
  for (const ItemRecord& item : PackageInfo.getBagList())
    if (isMaterial(item) && (item.dwBaseID == cost.item || std::ranges::find(cost.others, item.dwBaseID) != cost.others.end()))
      found.push_back(item);
  // False sorts before true, which puts pieces of the hero's own class last. Both branches need
  // the same pair type, hence the constant second half for material.
  std::ranges::stable_sort(found, {}, [&](const ItemRecord& item) {
    return fusesPieces(position) ? std::pair(int{item.dwBaseID == cost.item}, EquipInfo.getEquipAttack(item))
                                 : std::pair(item.dwCount, std::int64_t{0});
  });
  std::vector<std::int64_t> taken;
  // Whole stacks are taken until the need is met: for 10, stacks of 3, 4 and 8 are all listed, 15
  // in total. If the bag holds too little, everything found is returned, so a result doesn't prove
  // that the cost is covered.
  std::int64_t sum = 0;
  for (auto item = found.begin(); item != found.end() && sum < cost.needed; sum += item++->dwCount)
    taken.push_back(item->i64ItemID);
  return taken;
}

int activePositions() {
  int count = 0;
  for (int position = 0; position < kingSlots; ++position) count += fusion.level(position) > 0 && wornKingPiece(position);
  return count;
}
int piecesOf(const TableRow& tier) { return 2 + 2 * int(tier.key()); }
static Attributes chainOf(const TableRow& tier, int job) { return getAttrsByStr(tier[ofClass("连锁属性", job)]); }
Attributes chainOf(const TableRow& tier) { return chainOf(tier, PlayerPool.getHero()->job); }
Attributes fusionTotal() {
  Items worn;
  for (int position = 0; position < kingSlots; ++position)
    if (const auto piece = wornKingPiece(position)) worn.push_back(*piece);
  return fusionTotal(worn, levelsOf(fusion.rules.function), PlayerPool.getHero()->job);
}
// Grades are gathered by position first, so that each position counts once. The ordinary equipment
// is scanned after the king's slots because the later grade overwrites the earlier.
Attributes fusionTotal(const Items& worn, const Levels& levels, int job) {
  std::map<int, int> grades;  // by position; a piece among the ordinary equipment counts instead of that in the slot
  for (const LocationType location : {LocationType::KINGCAST, LocationType::EQUIP})
    for (const ItemRecord& item : worn)
      if (const int grade = kingGrade(item.dwBaseID); grade && item.btLocation == location)
        grades[placeOf(item.dwBaseID)->position] = grade;
  Attributes sum;
  int active = 0;
  for (const auto& [position, grade] : grades) {
    // A position with a level counts as active even if no row is found for it.
    const auto level = levels.find(position);
    if (level == levels.end() || level->second <= 0) continue;
    ++active;
    if (const TableRow row = fusion.rules.row(position, fusion.known(position, level->second)))
      sum += fusedAttributes(row, job, grade);
  }
  // Tiers add up: with six active positions, tier 1 (four) and tier 2 (six) both give their
  // attributes.
  for (const TableRow tier : mydb_liansuo_tbl)
    if (active >= piecesOf(tier)) sum += chainOf(tier, job);
  return sum;
}
void sendFusion(int position, const std::vector<std::int64_t>& items) {
  equipment::stQueryFusion query;
  query.set_pos(position);
  query.mutable_itemid()->Add(items.begin(), items.end());
  query.set_sure(true);
  send(query);
}

TableRow awakeningOf(const ItemRecord& item, int level) { return juexing_table_index(item.dwBaseID, level); }
std::map<int, std::int64_t> awakeningCost(const ItemRecord& item) {
  std::map<int, std::int64_t> sums;
  // _Parm8 holds the awakening level. At 3, the costs of levels 1 to 3 are added; at 0 the map
  // stays empty.
  for (int level = 1; level <= item._Parm8; ++level) {
    const TableRow step = awakeningOf(item, level);
    std::int64_t& sum = sums[step["觉醒材料消耗"]];
    sum = sumOf(sum, step["消耗数量"]);
  }
  return sums;
}
Items getWakeBagEquips() {
  return kingPieces([](const ItemRecord& item) {
    return item._Parm8 < globalValue(Global::highestAwakening) && awakeningOf(item, item._Parm8 + 1);
  });
}
Items getCanSplitEquips() {
  return kingPieces([](const ItemRecord& item) { return item._Parm8 > 0; });
}
Sent sendAwaken(const ItemRecord& item) { return ask<equipment::stQueryAwaken>(item); }
void sendSplit(const ItemRecord& item) { ask<equipment::stQueryAwakenResole>(item); }

// Level 0 and below give an empty row here, because the same table keeps the steps of unlocking
// under negative levels, which castingStep reads.
const Growing kingCasting{{
    .function = features::kingCasting,
    .places = kingSlots,
    .row = [](int slot, int level) { return level > 0 ? zhuzao_tbl_index(slot, level) : TableRow(); },
    .gives = classAttributes,
    .costs = [](const TableRow& row) { return castingCosts(row, 0); },
}};

std::vector<Cost> castingCosts(const TableRow& step, int progress) {
  // At full progress, 升级消耗 replaces 铸造消耗 unless it is 0. With a total of 100, progress 99 still
  // pays for casting and 100 for the upgrade. Gold is due either way.
  const bool last = progress >= step["总进度值"] && step["升级消耗"] != 0;
  return {costOf(step[last ? "升级消耗" : "铸造消耗"]), {GRT_GOLD, step["金币消耗"].integer()}};
}
TableRow castingStep(int slot, int stages, int level) {
  // Unlocking with 0 to 3 stages done reads rows -1 to -4. After that, a slot at level 0 reads row
  // 1.
  return zhuzao_tbl_index(slot, stages < ECKUPT_DONE ? -(stages + 1) : level + 1);
}
KingCasting castingOf(int slot) {
  // One set of levels holds three values for each slot: for slot 3, the level has key 3, the
  // progress 11 and the stages 19.
  KingCasting casting{kingCasting.level(castStages + slot), kingCasting.level(castProgress + slot)};
  casting.step = castingStep(slot, casting.stages, kingCasting.level(slot));
  if (casting.step) casting.costs = castingCosts(casting.step, casting.progress);
  return casting;
}
bool isUnlocked(int slot) { return isUnlocked(slot, levelsOf); }
int castShare(int slot, int level, int job) {
  const int ofClassItself = zhuzao_tbl_index(slot, level)[ofClass("特殊属性", job)];
  // A slot at level 0 gives the global share alone. With 5,000 there and 1,500 in the row, a cast
  // slot gives 6,500.
  return int(globalValue(Global::kingAttributeShare)) + (level > 0 ? ofClassItself : 0);
}
Attributes attributesInSlot(const ItemRecord& piece, int level, int job) {
  Attributes given = EquipInfo.attributesOf(piece);
  for (auto& [type, value] : given) value = value * castShare(placeOf(piece.dwBaseID)->position, level, job) / 10'000;
  return given;
}
std::int64_t powerInSlot(const ItemRecord& piece, int level, int job) {
  const std::int64_t ofAffixes = awakeningOf(piece, piece._Parm8)["词缀战斗力"].integer();  // they count in full
  const int share = castShare(placeOf(piece.dwBaseID)->position, level, job);
  // Only the part without affixes is scaled. With an attack of 10,000, of which affixes make
  // 1,000, a share of 6,000 gives 9,000 * 6,000 / 10,000 + 1,000 = 6,400.
  return (EquipInfo.getEquipAttack(piece) - ofAffixes) * share / 10'000 + ofAffixes;
}
int charmBonus(int baseId) {
  // The text lists pairs of item and bonus, joined by an underscore. A bonus of 500 gives 5; one
  // below 100 gives 0, and getCastingEquips then leaves the item out.
  for (const Cell charm : Split(globalText(Global::kingCastCharms), "|"))
    if (const Pieces pair = Split(charm, "_"); pair[0] == baseId) return int(pair[1]) / 100;
  return 0;
}
Items getCastingEquips() {
  Items found = kingPieces([](const ItemRecord& item) { return !kingCasting.full(placeOf(item.dwBaseID)->position); });
  for (const ItemRecord& item : PackageInfo.getBagList())
    if (isMaterial(item) && charmBonus(item.dwBaseID)) found.push_back(item);
  return found;
}
void send_msg_3_100(int slot) {
  equipment::KingCast cast;
  cast.set_slot(slot);
  send(cast);
}
