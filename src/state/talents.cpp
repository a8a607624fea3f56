/*
 * Describes the god weapon and its talents as places of one Growing, which gets their rows,
 * attributes, costs and locks from the functions here. Place 0 finds its row by level alone, the
 * others by class, talent and level. Locks depend on levels in turn: `unlocked` calls
 * stillMissing(), which asks godWeapon for the levels of other talents.
 */
#include "state/talents.h"

#include "base/messages.h"
#include "base/text.h"
#include "proto/dungeons.pb.h"
#include "state/skills.h"
#include "world/roles.h"

namespace {

const Table mydb_shenbing_tbl{"shenbing"}, mydb_tianfu_tbl{"tianfu"};
const TableIndex tianfu_table_index(mydb_tianfu_tbl, {"职业", "天赋ID", "天赋等级"});

TableRow rowOf(int place, int level) {
  return place ? talentRow(PlayerPool.getHero()->job, place, level) : mydb_shenbing_tbl[level];
}
// Whether a row is from the table of talents, and not from that of the weapon. Both may have the same keys.
bool isTalent(const TableRow& row) { return mydb_shenbing_tbl[row.key()].key().data() != row.key().data(); }
std::string nameOf(int talent) { return rowOf(talent, 1)["天赋名称"]; }

}  // namespace

const Growing godWeapon{{
    .function = features::weaponTalents,
    .places = allTalents + 1,
    .row = rowOf,
    .gives =
        [](const TableRow& row, int job) {
          // The row may be of another class than the one asked for, so the same talent and level
          // are looked up again for `job`.
          return isTalent(row) ? getAttrsByStr(talentRow(job, row["天赋ID"], row["天赋等级"])["增加属性"])
                               : classAttributes(row, job);
        },
    .costs =
        [](const TableRow& row) {
          // isTalent() compares the addresses of keys, not their texts, so the row must refer to
          // the table's own data.
          if (!isTalent(row)) return std::vector<Cost>{{GRT_WEAPONENERGY, row["神兵能量"].integer()}};
          std::vector<Cost> costs{{GRT_TALENTPOINT, row["需要消耗天赋点数"].integer()}};
          if (row["天赋书ID"]) costs.push_back({row["天赋书ID"], row["天赋书消耗"].integer()});
          return costs;
        },
    .unlocked = [](int place) { return place == 0 || stillMissing(place).empty(); },
}};

TableRow talentRow(int job, int talent, int level) { return tianfu_table_index(job, talent, level); }

TableRow withTalent(const TableRow& skill, int level) {
  const TableRow changed = skill_table_index(skill["对应天赋技能"], level);
  return changed ? changed : skill;
}

bool TalentWish::met() const {
  if (talent != everyTalent) return godWeapon.level(talent) >= level;
  // Checks 1 to 15; a single talent below the level is enough to fail.
  for (int other = 1; other < wheelTalents; ++other)
    if (godWeapon.level(other) < level) return false;
  return true;
}

std::vector<TalentWish> wishesOf(int talent) {
  std::vector<TalentWish> wishes;
  const Cell text = rowOf(talent, 1)["前置天赋解锁条件"];
  if (!text) return wishes;
  for (const Cell entry : Split(text, "|")) {
    const Pieces pair = Split(entry, "-");
    // "3-5|100-2" asks for talent 3 at level 5, and for level 2 of all that everyTalent stands
    // for.
    wishes.push_back({pair[0], pair[1]});
  }
  return wishes;
}

std::string stillMissing(int talent) {
  std::string missing;
  const auto add = [&missing](const std::string& line) { missing += (missing.empty() ? "" : "\n") + line; };
  const std::vector<TalentWish> wishes = wishesOf(talent);
  for (const TalentWish& wish : wishes)
    if (!wish.met())
      add(wish.talent == everyTalent ? "所有天赋达到" + std::to_string(wish.level) + "级解锁"
                                     : nameOf(wish.talent) + "达到" + std::to_string(wish.level) + "级");
  // The peak level and the points earned matter only to talents from 17 on, and only if their row
  // names no other talents as a condition.
  if (talent <= wheelTalents || !wishes.empty()) return missing;
  const TableRow first = rowOf(talent, 1);
  if (PlayerPool.getHero()->peaklevel < first["巅峰等级解锁条件"]) add("巅峰等级达到" + first["巅峰等级解锁条件"] + "级");
  if (godWeapon.level(pointsEarned) < first["天赋点解锁条件"]) add("总天赋点达到" + first["天赋点解锁条件"] + "点");
  return missing;
}

std::int64_t powerOf(int place, int level) {
  const std::int64_t fixed = place ? rowOf(place, level)["天赋战力"].integer() : 0;
  return fixed + calculateAttackByAttrs(godWeapon.gives(place, level));
}
std::int64_t godWeaponPower() {
  std::int64_t sum = 0;
  // Includes place 22 but stops before pointsEarned, whose value is a sum of points and not a
  // level.
  for (int place = 0; place <= allTalents; ++place) sum += powerOf(place, godWeapon.level(place));
  return sum;
}

void sendShenBingOpt(int talent) {
  dungeons::stShenBingOpt operation;
  operation.set_opttype(talent ? 2 : 1);
  if (talent) operation.set_parm1(talent);
  send(operation);
}
