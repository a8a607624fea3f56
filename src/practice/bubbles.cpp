// On some maps the hero earns experience by being there.
#include "base/globals.h"
#include "base/tables.h"
#include "practice/belongings.h"
#include "practice/player.h"
#include "state/amounts.h"

namespace {

const Feature bubbles{[](Player& player) {
  player.every(globalValue(Global::idleExperienceInterval), [&player] {
    // Looked up anew each time, so the gain stops once the hero leaves the map.
    const TableRow map = mydb_mapinfo_tbl[player.at.mapId];
    if (map["泡点地图"] != 1 || player.instance) return;
    // The gain depends on the hero's level and job, and the map multiplies it. Inside an instance
    // there is none, whatever the map.
    const std::int64_t gain = exp_table_index(player.character.level, player.character.job)["泡点经验"].integer();
    reward(player, {{GRT_EXP, inAll(gain, map["泡点倍数"].integer())}});
  });
}};

}  // namespace
