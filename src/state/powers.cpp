/*
 * Builds the list of single-level features, each with rules that read attributes, costs and the
 * needed hero level from a table row. The wings share these rules but have their own table.
 * raisePower() merely sends the request and changes no level.
 */
#include "state/powers.h"

#include <algorithm>
#include <array>
#include <cstdlib>

#include "base/messages.h"
#include "proto/equipment.pb.h"
#include "state/magic_circles.h"

namespace {

const Table mydb_powers_tbl{"powers"}, mydb_guangyi_tbl{"guangyi"};

// As a template argument, the id can be used in the row lambda without a capture. The row's key is
// the id without its sign, times 1000, plus the level: -12 and level 34 give 12034. Levels must
// stay below 1000, or they would run into the rows of the next id.
template <FunctionId function>
GrowthRules levelsOf() {
  return {
      .function = function,
      .row = [](int, int level) { return mydb_powers_tbl[std::abs(function) * 1000 + level]; },
      .gives = [](const TableRow& row, int) { return getAttrsByStr(row["属性"]); },
      .costs = [](const TableRow& row) { return costsOf(row["消耗"]); },
      .heroLevel = [](const TableRow& row) { return int(row["所需等级"]); },
      .title = "名称",
  };
}

GrowthRules levelsOfWings() {
  GrowthRules rules = levelsOf<features::wings>();
  // This table is keyed by the level alone. The rules taken over above still read its attributes,
  // costs and hero level by the same column names.
  rules.row = [](int, int level) { return mydb_guangyi_tbl[level]; };
  rules.title = "光翼名称";
  rules.boost = byEyeOf<2>;
  return rules;
}

}  // namespace

std::span<const Power> powers() {
  // Built at the first call and kept until the program ends, so the span and the references from
  // powerOf() stay valid.
  static const std::array all{
      Power{Growing(levelsOf<features::warSpirit>()), "战灵", "icon.flame", "g_getWarSpiritUpStatus"},
      Power{Growing(levelsOf<features::holySoul>()), "圣魂", "icon.star", "g_HolySoulStatus"},
      Power{Growing(levelsOf<features::martialSoul>()), "武魂", "icon.rune", "g_wuhunRedStatue"},
      Power{Growing(levelsOf<features::heartMethod>()), "心法", "icon.scroll", "g_getXinFaStatus"},
      Power{Growing(levelsOfWings()), "光翼", "icon.lotus", "g_WingStatus"},
      Power{Growing(levelsOf<features::sevenSouls>()), "七魄", "icon.soul", "g_SevenSoul_MainRedState"},
      Power{Growing(levelsOf<features::soulCircle>()), "魂环", "icon.circle", "g_Peek_SoulCircle"},
  };
  return all;
}

const Power& powerOf(FunctionId function) {
  // The function must be in the list, because the search result is dereferenced as it is.
  return *std::ranges::find(powers(), function, [](const Power& power) { return power.growing.rules.function; });
}

void raisePower(FunctionId function) {
  equipment::RaisePower request;
  request.set_function(static_cast<equipment::Feature>(function));
  send(request);
}
