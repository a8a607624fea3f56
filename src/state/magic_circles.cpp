/*
 * Holds the growth rules of circles and their eyes, and reads what their levels yield from three
 * tables. Circles, eyes, experience and the shown circle share the level list of one feature, kept
 * apart by offsets of 10, 20 and 30. Circle and eye depend on each other: a circle can grow only
 * while its eye has the level from eyeWanted, which in turn follows from the circle's level.
 * Traits aren't stored but worked out from the circle's level each time.
 */
#include "state/magic_circles.h"

#include <cmath>

#include "base/messages.h"
#include "proto/dungeons.pb.h"

namespace {

const Table mydb_fazhen_tbl{"fazhen"}, mydb_fazhendengji_tbl{"fazhendengji"}, mydb_fazhentezhi_tbl{"fazhentezhi"};
const TableIndex eyeRows(mydb_fazhen_tbl, {"类型", "阵眼等级"}), circleRows(mydb_fazhendengji_tbl, {"类型", "等级"}),
    traitRows(mydb_fazhentezhi_tbl, {"特质", "特质等级"});

CircleTrait readTrait(int trait, int level) {
  const TableRow row = traitRows(trait, level);
  // Level 0 marks a missing row, which ends the loop in traitAt. The table's effect is in
  // hundredths of a percent: 1250 becomes 12.5.
  return {row ? level : 0, row["法阵等级"], row["特质效果"] / 100.};
}
CircleTrait traitAt(int circleLevel, int trait) {
  CircleTrait reached;
  // Stops at the first level that the circle hasn't reached, so the thresholds must rise. With 10,
  // 20 and 30, a circle of level 25 has trait level 2.
  for (CircleTrait next = readTrait(trait, 1); next.level && next.from <= circleLevel; next = readTrait(trait, next.level + 1))
    reached = next;
  return reached;
}

// The attributes of a circle's level, raised by its traits.
Attributes circleGives(const TableRow& row, int job) {
  const int raised[] = {ATAT_PHYDEF_MAX, ATAT_MAGICDEF_MAX, ATAT_DAODEF_MAX, ATAT_HP, ATAT_PHYDC_MAX + job};  // by trait
  Attributes gives = classAttributes(row, job);
  // A trait only raises an attribute that the level already gives: 2000 with an effect of 12.5
  // becomes 2250.
  for (int trait = 1; trait <= std::ssize(raised); ++trait)
    if (const auto found = gives.find(raised[trait - 1]); found != gives.end())
      found->second += std::llround(static_cast<double>(found->second) * traitAt(row["等级"], trait).effect / 100);
  return gives;
}

}  // namespace

const Growing magicCircles{{
    .function = features::magicCircles,
    .places = circleTypes + 1,
    .row = [](int type, int level) { return circleRows(type, level); },
    .gives = circleGives,
    .costs = [](const TableRow& row) { return std::vector<Cost>{costOf(row["培养消耗"])}; },
    .unlocked = [](int type) { return circleEyes.level(eyeOf(type)) >= eyeWanted(type); },
}};

// An eye's place is turned back into its type to find the row: place 13 reads type 3. Eyes give no
// attributes of their own, since their bonus goes through eyeBoost.
const Growing circleEyes{{
    .function = features::magicCircles,
    .places = eyeOf(circleTypes) + 1,
    .row = [](int eye, int level) { return eyeRows(eye - eyeOf(0), level); },
    .gives = [](const TableRow&, int) { return Attributes(); },
    .costs = [](const TableRow& row) { return std::vector<Cost>{costOf(row["阵眼消耗"])}; },
}};

int circleExperience(int type) { return magicCircles.level(circleProgress + type); }
// Finds the first eye level whose limit is above the circle's level. With limits 10 and 20, a
// circle of level 10 wants eye level 2. Past the last limit, the highest level is enough.
int eyeWanted(int type) {
  const int eye = eyeOf(type), top = circleEyes.highest(eye);
  for (int level = 1; level <= top; ++level)
    if (circleEyes.rules.row(eye, level)["法阵等级"] > magicCircles.level(type)) return level;
  return top;
}
int eyeBoost(const Levels& levels, int type) {
  const auto eye = levels.find(eyeOf(type));
  return eye == levels.end() ? 0 : int(eyeRows(type, circleEyes.known(eyeOf(type), eye->second))["阵眼属性百分比"]);
}
int shownCircle() {
  const int type = magicCircles.level(circleShown);
  return type > 0 && type <= circleTypes ? type : 0;
}
// The type must be 1 to 5, so a 0 from shownCircle has to be handled before the call.
std::string circleClip(int type) {
  constexpr const char* clips[] = {"451541", "451531", "451511", "451501", "451521"};
  return std::string("Effect_Action/") + clips[type - 1];
}
bool canTendCircle(int type) {
  return circleEyes.canGrow(eyeOf(type)) || (circleEyes.level(eyeOf(type)) > 0 && magicCircles.canGrow(type));
}

CircleTrait traitOf(int type, int trait) { return traitAt(magicCircles.level(type), trait); }
// For a locked trait this reads level 1, and after the highest level it finds no row.
CircleTrait nextTraitOf(int type, int trait) { return readTrait(trait, traitOf(type, trait).level + 1); }

void sendFaZhenOperate(int type, CircleOperation operation) {
  dungeons::stFaZhenOperate operate;
  operate.set_ntype(type);
  operate.set_noptype(static_cast<int>(operation));
  send(operate);
}
