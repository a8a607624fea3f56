/*
 * Keeps the levels that the server reports for each position, finds the position that an item
 * belongs to through table indexes, and sends the requests to raise one. Divine levels are held
 * twice, in GodBlessInfo and among the levels of the growing features, and the handler brings both
 * up to date together.
 */
#include "state/protection.h"

#include "base/messages.h"
#include "proto/dungeons.pb.h"
#include "state/amounts.h"
#include "state/known_rows.h"

namespace {

const TableIndex blessPrices(mydb_shenyou_tbl, {"消耗材料"}), blessItems(mydb_shenyou_tbl, {"消耗材料2"}),
    blessSteps(mydb_shenyou_tbl, {"部位", "等级"});
const TableIndex thunderItems(mydb_leitingtaozhuang_tbl, {"消耗材料2"});
const TableIndex thunderLevels(mydb_leitingtaozhuang_tbl, {"部位"});

// An item without a row gives no position, rather than a 0 that could pass for one.
std::optional<int> positionOf(const TableRow& row) { return row ? std::optional<int>(row["部位"]) : std::nullopt; }

const On<dungeons::GodBlessLevels> blessed{[](const dungeons::GodBlessLevels& told) {
  // Positions that the report doesn't name keep their levels.
  for (const auto& [position, level] : told.levels()) GodBlessInfo->levels[position] = countOf(level);
  // Copied before the events, so that their listeners find the same levels in both places.
  levelsOf(divineProtection.rules.function) = GodBlessInfo->levels;
  protectionChanged();
  hasGrown(divineProtection.rules.function, 0);
}};
const On<dungeons::ThunderSuitLevels> thundered{[](const dungeons::ThunderSuitLevels& told) {
  for (const auto& [position, level] : told.levels())
    ThunderEquipInfo->levels[position] =
        knownLevel("leitingtaozhuang", level, [at = position](int reached) { return ThunderSuit::step(at, reached); });
  protectionChanged();
}};

}  // namespace

// The extern declaration in the header makes this constant visible to other sources; without it, a
// const at file scope would be local to this one.
const Growing divineProtection{{
    .function = features::divineProtection,
    .places = 8,
    .row = [](int place, int level) { return blessSteps(place, level); },
    .gives = classAttributes,
    .costs = [](const TableRow& row) { return std::vector<Cost>{{row["消耗材料"], row["材料数量"].integer()}}; },
}};

int PositionLevels::getLev(int position) const {
  const auto known = levels.find(position);
  return known == levels.end() ? 0 : known->second;
}

int GodBless::equipPos(int baseId) { return blessPrices(baseId)["部位"]; }
std::optional<int> GodBlessItemPos(int baseId) { return positionOf(blessItems(baseId)); }
void send_msg_20_136(int position, bool withItem) {
  dungeons::GodBless raise;
  raise.set_position(position);
  raise.set_withitem(withItem);
  send(raise);
}

// Counts the position's rows, which equals the highest level as long as the table's levels run
// from 1 without a gap.
int ThunderSuit::getLevMax(int position) { return static_cast<int>(thunderLevels.all(position).size()); }
TableRow ThunderSuit::step(int position, int level) {
  for (const TableRow& row : thunderLevels.all(position))
    if (row["等级"] == level) return row;
  // An empty row says that the position has no such level, for example beyond the last one.
  return {};
}
std::optional<int> ThunderItemPos(int baseId) { return positionOf(thunderItems(baseId)); }
void send_msg_20_143(int position) {
  dungeons::stThunderSuitUpgrade raise;
  raise.set_err(1);
  raise.set_pos(position);
  send(raise);
}
