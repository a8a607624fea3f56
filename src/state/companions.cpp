/*
 * Sets out how the hero's mount, fight soul, fashion, partner and training grow, and answers
 * questions about the gear and skills that go with them. Each Growing object connects a level with
 * its table row, and the row with attributes and costs. Gear is judged from the worn pieces in
 * EquipInfo and from the item tables, while the partner's skills are read from further keys of his
 * levels. The sending functions only ask the server for a change and alter no state here.
 */
#include "state/companions.h"

#include <algorithm>

#include "base/classes.h"
#include "base/globals.h"
#include "base/messages.h"
#include "base/server_clock.h"
#include "base/text.h"
#include "engine/from_files.h"
#include "proto/dungeons.pb.h"
#include "proto/equipment.pb.h"
#include "proto/logic.pb.h"
#include "state/features.h"
#include "state/known_items.h"
#include "state/known_rows.h"
#include "state/magic_circles.h"
#include "world/roles.h"

namespace {

const Table mydb_zuoqi_tbl{"zuoqi"}, mydb_douhun_tbl{"douhun"}, mydb_shizhuang_tbl{"shizhuang"}, mydb_huoban_tbl{"huoban"},
    mydb_peiyang_tbl{"peiyang"};
const TableIndex peiyang_tbl_index{mydb_peiyang_tbl, {"培养类型", "等级"}};

// The price: gold, and a number of items, which may be of several kinds: "808001|808002".
std::vector<Cost> goldAnd(const TableRow& row, const Cell& kinds, const Cell& count) {
  // The first kind becomes the item itself and the rest its alternatives: "808001|808002" with a
  // count of 5 gives item 808001, others {808002} and needed 5.
  Cost items{.needed = count.integer()};
  for (const Cell item : Split(kinds, "|"))
    if (items.item) items.others.push_back(item);
    else items.item = item;
  // Gold comes first. The order matters, which is why fightSoul turns it round.
  return {{GRT_GOLD, row["金币消耗"].integer()}, items};
}

std::vector<Cost> breakthrough(const TableRow& row) {
  return row["突破消耗"] ? std::vector<Cost>{costOf(row["突破消耗"])} : std::vector<Cost>();
}

// All pieces for a position that the hero's class can wear.
std::vector<int> gearAt(LocationType location, int position) {
  // Groups the equipment table by wearing place, so that a call needs one lookup; items without a
  // place are left out. Each list keeps the table's order, on which the choice of editions[0] in
  // getCurBestSuitList() rests.
  static FromFiles all(+[] {
    std::map<WearPlace, std::vector<int>> found;
    for (const TableRow row : mydb_item_equip_tbl)
      if (const std::optional<WearPlace> place = placeOf(row.key())) found[*place].push_back(row.key());
    return found;
  });
  const auto found = all->find({location, position});
  // A copy, since the filter below would otherwise remove pieces from the shared lists, and they
  // would be missing for a hero of another class.
  std::vector<int> pieces = found == all->end() ? std::vector<int>() : found->second;
  std::erase_if(pieces, [hero = PlayerPool.getHero()->job](int piece) {
    return !isFor(mydb_item_equip_tbl[piece]["需求职业|nJob"], hero);
  });
  return pieces;
}

// One request makes an attempt or breaks through. It says which one the player means, since his last attempt may have succeeded
// meanwhile.
template <class Request>
void grow(bool breaksThrough) {
  Request request;
  request.set_breaksthrough(breaksThrough);
  send(request);
}

// Level 0 is no fashion, level 1 the trial, and from level 2 on it lasts without limit. With level
// 1 and an end at 5000, it still lasts when the server's clock shows 5000, but not at 5001.
bool fashionLasts(Levels levels) { return levels[0] > 1 || (levels[0] == 1 && levels[trialEnd] >= server.time()); }

}  // namespace

// The level alone selects the row. The first parameter, the place, is ignored, as mounts have only
// place 0; the same holds for the next three objects.
const Growing mounts{{
    .function = features::mounts,
    .row = [](int, int level) { return mydb_zuoqi_tbl[level]; },
    .gives = classAttributes,
    .costs = [](const TableRow& row) { return goldAnd(row, row["坐骑丹消耗类型"], row["坐骑丹消耗"]); },
    .breakthrough = breakthrough,
    .title = "坐骑名称",
    .boost = byEyeOf<1>,
}};

const Growing fightSoul{{
    .function = features::fightSoul,
    .row = [](int, int level) { return mydb_douhun_tbl[level]; },
    .gives = classAttributes,
    .costs =
        [](const TableRow& row) {
          std::vector<Cost> costs = goldAnd(row, row["斗魂丹消耗类型"], row["斗魂丹消耗"]);
          std::ranges::reverse(costs);  // if the hero lacks both, the player is led to the pills
          return costs;
        },
    .title = "斗魂名称",
    .boost = byEyeOf<3>,
}};

const Growing fashion{{
    .function = features::fashion,
    .row = [](int, int level) { return mydb_shizhuang_tbl[level]; },
    .gives = classAttributes,
    .costs = [](const TableRow& row) { return goldAnd(row, row["时装符消耗类型"], row["时装符消耗"]); },
    .breakthrough =
        [](const TableRow& row) {
          constexpr int afterTrial = 2;  // this level is reached by activating the fashion
          // Rows 1 and 2 give an empty list whatever their cell holds; row 3 is the first that can
          // ask for a breakthrough.
          return row.key() > afterTrial ? breakthrough(row) : std::vector<Cost>();
        },
    .title = "时装名称",
    .boost = byEyeOf<4>,
    .lasts = fashionLasts,
}};

// Has no breakthrough rule of its own: a breakthrough cost in the row takes the place of the
// ordinary one. send_msg_3_101() reads the same column of the next row to say which of the two is
// meant, so both must keep to it.
const Growing partner{{
    .function = features::partner,
    .row = [](int, int level) { return mydb_huoban_tbl[level]; },
    .gives = classAttributes,
    .costs =
        [](const TableRow& row) { return std::vector<Cost>{costOf(row["突破消耗"] ? row["突破消耗"] : row["培养消耗道具"])}; },
    .title = "伙伴名称",
}};

const Growing training{{
    .function = features::training,
    .places = 3,
    .row =
        [](int type, int level) {
          // Each type has its own highest level among the global values. Above it the row is
          // empty, as if the table ended there.
          const int top = globalValue(type == ofWings ? Global::highestWingTraining : Global::highestMountTraining);
          return level <= top ? peiyang_tbl_index(type, level) : TableRow();
        },
    .gives = classAttributes,
    .costs =
        [](const TableRow& row) {
          // The row holds only the amount; which fragment is used up follows from its type.
          // Training costs no gold.
          return std::vector<Cost>{
              {row["培养类型"] == ofWings ? items::shieldFragment : items::bloodFragment, row["消耗数量"].integer()}};
        },
}};

bool hasFashion() { return fashionLasts(levelsOf(fashion.rules.function)); }

void g_sendMsgUpdateMounts() { grow<logic::GrowMount>(mounts.breaksThrough()); }
void SendMsg_2_109() { send(logic::GrowFightSoul()); }
void send_msg_2_153(int type) {
  logic::Train train;
  train.set_type(type);
  send(train);
}
void send_msg_20_130() { grow<dungeons::GrowFashion>(fashion.breaksThrough()); }
void send_msg_3_101() { grow<equipment::GrowPartner>(bool(partner.next()["突破消耗"])); }

Attributes gearAttributes(LocationType location) {
  Attributes sum;
  for (int position = 0; position < gearPositions; ++position)
    if (const auto piece = EquipInfo.getWearedEquipByPos(position, location)) sum += EquipInfo.attributesOf(*piece);
  return sum;
}

// Returns 0 for an item without a wearing place. getCurBestSuitList() takes 0 as belonging to no
// suit.
int suitOrder(int baseId) {
  const std::optional<WearPlace> place = placeOf(baseId);
  if (!place) return 0;
  return mydb_item_equip_tbl[baseId][place->location == LocationType::MOUNT ? "坐骑套装" : "斗魂套装"];
}

bool isBorne(int baseId) { return isBorne(baseId, levelsOf); }
bool isBorne(int baseId, const LevelsOf& levels) {
  const std::optional<WearPlace> place = placeOf(baseId);
  const bool ofMount = place && place->location == LocationType::MOUNT;
  // Items that belong to neither a mount nor a fight soul don't depend on their growth.
  if (!ofMount && !(place && place->location == LocationType::FIGHT_SOUL)) return true;
  // The row of the present level names the highest order that can be worn. If it says 3, a piece
  // of order 3 fits and one of order 4 doesn't.
  const TableRow now = ofMount ? mydb_zuoqi_tbl[mounts.level(levels)] : mydb_douhun_tbl[fightSoul.level(levels)];
  return mydb_item_equip_tbl[baseId]["阶数|nOrder"] <= int(now[ofMount ? "可穿戴坐骑装备阶数" : "可穿戴斗魂装备阶数"]);
}

// First counts the worn pieces of each suit and chooses a suit, then collects its pieces from the
// tables, including those that the hero doesn't wear.
GearSuit getCurBestSuitList(LocationType location) {
  std::map<int, int> wornOf;  // the number of worn pieces, by the suit's order
  for (int position = 0; position < gearPositions; ++position)
    if (const auto piece = EquipInfo.getWearedEquipByPos(position, location))
      if (const int order = suitOrder(piece->dwBaseID)) ++wornOf[order];
  // The map runs from the lowest order to the highest, and >= lets a later suit win a tie: with
  // two pieces each of orders 3 and 5, the result is order 5.
  GearSuit best;
  for (const auto& [order, worn] : wornOf)
    if (worn >= best.worn) best = {.order = order, .worn = worn};
  // Order 0 means that no piece of a suit is worn. The loop then doesn't run, and the list stays
  // empty.
  for (int position = 0; best.order && position < gearPositions; ++position) {
    std::vector<int> editions = gearAt(location, position);  // variants of the same piece
    std::erase_if(editions, [&](int piece) { return suitOrder(piece) != best.order; });
    if (editions.empty()) continue;
    // A worn edition stands for its position; otherwise the first one in the table does.
    const auto worn = EquipInfo.getWearedEquipByPos(position, location);
    best.pieces.push_back(worn && std::ranges::count(editions, worn->dwBaseID) ? worn->dwBaseID : editions[0]);
  }
  return best;
}

// Returns 0 if the tables have no piece for this position and the hero's class. Among equals, the
// first in the table is taken.
int equipLowQuality(LocationType location, int position) {
  const std::vector<int> pieces = gearAt(location, position);
  const auto plainest =
      std::ranges::min_element(pieces, {}, [](int piece) { return int(mydb_item_base_tbl[piece]["道具阶数|nQuality"]); });
  return plainest == pieces.end() ? 0 : *plainest;
}

// Kind 2 is item 802803 for mounts and 802813 for fight souls.
int essenceOf(LocationType location, int kind) {
  constexpr int ofMounts = 802801, ofSouls = 802811;
  return (location == LocationType::MOUNT ? ofMounts : ofSouls) + kind;
}

PartnerSkill partnerSkillIn(int slot) {
  // Slot 3 has its skill under key 13 and its level under key 23. A skill of 0 marks an empty
  // slot, which is returned with the id -1 so that it doesn't match a skill in
  // partnerSkillLevel().
  const int skill = partner.level(skillPlace + slot);
  if (!skill) return {};
  return {skill, knownLevel("huobanskill", partner.level(skillLevelPlace + slot),
                            [skill](int level) { return huobanskill_tbl_index(skill, level); })};
}
// Capped because the partner's levels have keys for only this many slots, whatever the table
// unlocks.
int openPartnerSlots() { return std::min<int>(mydb_huoban_tbl[partner.level()]["技能槽解锁"], partnerSkillSlots); }
int partnerSkillLevel(int skillId) {
  for (int slot = 0; slot < partnerSkillSlots; ++slot)
    if (const PartnerSkill held = partnerSkillIn(slot); held.skillid == skillId) return held.skilllv;
  return 0;
}

// Covers learning as well as raising: a skill not yet learnt has level 0, so its next row is that
// of level 1. At the highest level there is no next row, and this has to be tested before its
// cells are read.
bool canRaisePartnerSkill(int skillId) {
  const TableRow next = huobanskill_tbl_index(skillId, partnerSkillLevel(skillId) + 1);
  return next && next["需要伙伴等级"] <= partner.level() && covered(costOf(next["升级消耗"]));
}

static SkillStanding standingOf(int skillId) {
  const int level = partnerSkillLevel(skillId);
  const bool can = canRaisePartnerSkill(skillId);
  if (level == 0) return can ? learnable : notYet;
  // Has to come before the last line: at the highest level `can` is false too, and the skill would
  // count as merely learned.
  if (!huobanskill_tbl_index(skillId, level + 1)) return highest;
  return can ? upgradable : learned;
}

std::vector<KnownSkill> getAllPartnerSkills() {
  std::vector<KnownSkill> skills;
  for (const TableRow row : mydb_huobanskill_tbl) {
    // The table has a row for each level of a skill. Taking only level 1 lists each skill once.
    if (row["等级"] != 1) continue;
    const int id = row["技能ID"];
    skills.push_back({id, standingOf(id), row["技能类型"]});
  }
  return skills;
}

void send_msg_3_103(PartnerOperation operation, int slot, std::optional<int> skillId) {
  equipment::PartnerSkill skill;
  skill.set_operation(operation);
  skill.set_slot(slot);
  // Without a skill the field stays unset, which differs from sending 0.
  if (skillId) skill.set_skillid(*skillId);
  send(skill);
}
