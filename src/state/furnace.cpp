/*
 * Defines how the furnace grows by the table ronglian, reads the figures for melting, and sends
 * the requests to melt and to improve. Its levels give the hero no attributes.
 */
#include "state/furnace.h"

#include "base/globals.h"
#include "base/messages.h"
#include "proto/dungeons.pb.h"
#include "state/at_hand.h"

namespace {

const Table mydb_ronglian_tbl{"ronglian"};

}  // namespace

const Growing furnace{{
    .function = features::furnace,
    .row =
        [](int, int level) {
          const TableRow row = mydb_ronglian_tbl[level];
          return row["熔炉等级"] ? row : TableRow();  // 0: this level can't be reached yet
        },
    .gives = [](const TableRow&, int) { return Attributes(); },
    .costs = [](const TableRow& row) { return std::vector<Cost>{costOf(row["升级消耗"])}; },
}};

int secondsPerEssence(int level) {
  // A global base plus the amount in this level's row; longestCooldown is built the same way.
  return int(globalValue(Global::furnaceSecondsPerEssence)) + int(mydb_ronglian_tbl[level]["熔炼效率提升"]);
}
int longestCooldown(int level) {
  return int(globalValue(Global::longestFurnaceCooldown)) + int(mydb_ronglian_tbl[level]["熔炉冷却时间增加"]);
}

Items getCanMeltingItems() {
  Items found;
  // Keeps the order of the bag and skips materials that yield no essence.
  for (const ItemRecord& item : PackageInfo.getBagGoodsList())
    if (isMaterial(item) && essenceOf(item.dwBaseID) > 0) found.push_back(item);
  return found;
}
int essenceOf(int baseId) { return mydb_item_base_tbl[baseId]["熔炼精华"]; }
int mostAtOnce(int baseId) { return mydb_item_base_tbl[baseId]["单次熔炼最大数量"]; }

// The count goes out as given; mostAtOnce isn't applied here.
void send_msg_20_148(std::int64_t item, int count) {
  dungeons::Melt melt;
  melt.set_i64itemid(item);
  melt.set_count(count);
  send(melt);
}
void send_msg_20_151() { send(dungeons::ImproveFurnace()); }
