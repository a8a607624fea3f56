/*
 * Describes weapon souls to the shared growing code and limits their level by the piece worn. A
 * soul's level is one running number, which rankOf splits into the quality and step that select a
 * row of binghun. Places are only indices into soulPositions; the table and the server are given
 * the position.
 */
#include "state/weapon_souls.h"

#include <algorithm>

#include "base/messages.h"
#include "proto/equipment.pb.h"
#include "state/items.h"

namespace {

const Table mydb_binghun_tbl{"binghun"};
const TableIndex binghun_tbl_index{mydb_binghun_tbl, {"部位", "品质", "等级"}};

// The columns for the first and the second material differ in a number, such as "道具1消耗数量".
Cell ofKind(const TableRow& step, int kind, const char* what) { return step["道具" + std::to_string(kind) + what]; }

// Souls have more qualities than equipment, so the best pieces count for two.
int qualityAlive(int place, const Items& worn) {
  constexpr int best = 5;
  const ItemRecord* const piece = pieceAt(soulPositions[place], worn);
  if (!piece) return 0;
  const int quality = mydb_item_base_tbl[piece->dwBaseID]["道具阶数|nQuality"];
  // Quality 3 gives 4 and quality 5 gives 7; a god weapon of quality 3 gives 5.
  return quality + (quality >= best || CheckISGodWeapon(*piece) ? 2 : 1);
}

}  // namespace

const Growing weaponSouls{{
    .function = features::weaponSouls,
    .places = soulPlaces,
    .row =
        [](int place, int level) {
          const auto [quality, step] = rankOf(level);
          return binghun_tbl_index(soulPositions[place], quality, step);
        },
    .gives = classAttributes,
    .costs = [](const TableRow& row) { return std::vector{soulCost(row, 1)}; },
    .title = "兵魂名称",
}};

SoulRank rankOf(int level) {
  if (level <= 0) return {};
  // Levels start at 1, hence the shift: 10 is step 10 of quality 1, and 11 is step 1 of quality 2.
  return {(level - 1) / levelsOfQuality + 1, (level - 1) % levelsOfQuality + 1};
}
int getEuipSoulOpen(int place) { return qualityAlive(place, EquipInfo.getPlayerWearedEquip()); }
// If quality 4 is alive, level 57 counts as 40. With nothing worn the limit is 0.
int soulAlive(int place, int level, const Items& worn) { return std::min(level, qualityAlive(place, worn) * levelsOfQuality); }
const ItemRecord* pieceAt(int position, const Items& worn) {
  const auto piece = std::ranges::find_if(worn, [position](const ItemRecord& item) {
    const std::optional<WearPlace> place = placeOf(item.dwBaseID);
    return item.btLocation == LocationType::EQUIP && place && place->position == position;
  });
  // The pointer leads into `worn` and is valid only as long as that container is.
  return piece == worn.end() ? nullptr : &*piece;
}
Cost soulCost(const TableRow& step, int kind) {
  return {ofKind(step, kind, "消耗类型"), ofKind(step, kind, "消耗数量").integer()};
}
int soulProgress(const TableRow& step, int kind) { return ofKind(step, kind, "每次增加进度"); }
Sent send_msg_3_78(int kind, int place) {
  equipment::RefineSoul refine;
  refine.set_kind(kind);
  refine.set_position(soulPositions[place]);
  return send(refine);
}
