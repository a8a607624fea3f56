/*
 * Reads the steps of forging from the table by position and level, and the affixes from the same
 * set of levels as the positions. Requests for the three actions share one message.
 */
#include "state/king_forging.h"

#include <algorithm>

#include "base/messages.h"
#include "base/requests.h"
#include "proto/equipment.pb.h"
#include "world/roles.h"

namespace {

const TableIndex forgeSteps{mydb_duanzao_tbl, {"部位", "等级"}};

}  // namespace

const Growing kingForging{{
    .function = features::kingForging,
    .places = 8,
    .row = [](int place, int level) { return forgeSteps(place, level); },
    .gives = classAttributes,
    .costs =
        [](const TableRow& row) {
          // The hero's job picks the column directly, so it must be 0 to 2.
          constexpr const char* columns[] = {"消耗战", "消耗法", "消耗道"};
          return std::vector<Cost>{costOf(row[columns[PlayerPool.getHero()->job]])};
        },
}};

Affixes affixesOf(int position, int line) {
  const int place = affixPlace(position, line);
  return {kingForging.level(place), kingForging.level(place + 1)};
}
int affixLines() {
  int lines = 0;
  for (const TableRow row : mydb_duanzao_tbl) lines = std::max<int>(lines, row["解锁词条数"]);
  return std::min(lines, mostAffixLines);
}
bool lineIsOpen(int position, int line) { return forgeSteps(position, kingForging.level(position))["解锁词条数"] > line; }
// Stops at the first missing row, and 0 means that no level opens the line.
int levelOfLine(int position, int line) {
  for (int level = 1; const TableRow row = forgeSteps(position, level); ++level)
    if (row["解锁词条数"] > line) return row["锻造等级"];
  return 0;
}
Cost refreshCost(int position, int line) { return costOf(duanzaomainpack_tbl_index(position, line)["刷新消耗"]); }

void send_msg_stQueryKingDuanzaoOpt(KingForgeAction action, int position, int line) {
  equipment::KingForge forge;
  forge.set_opttype(action);
  forge.set_pos(position);
  forge.set_line(line);
  send(forge);
}
bool isForging() { return isAwaited(commandOf<equipment::KingForge>(Direction::toServer)); }
