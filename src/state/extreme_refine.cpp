/*
 * Unpacks an item's extreme attribute from a single number and compares it with the limits that
 * the tables set for that item. Prices come from the row for the item's required level, and the
 * request is sent without checking them.
 */
#include "state/extreme_refine.h"

#include <algorithm>

#include "base/globals.h"
#include "base/messages.h"
#include "base/tables.h"
#include "base/text.h"
#include "proto/dungeons.pb.h"
#include "state/growing.h"
#include "state/items.h"

namespace {

const Table mydb_jipinjinglian_tbl{"jipinjinglian"}, mydb_equipattr_tbl{"equipattr"}, mydb_equipattrvalue_tbl{"equipattrvalue"};

}  // namespace

std::pair<int, std::int64_t> extremeAttribute(const ItemRecord& item) {
  // 300450 is type 3 with value 450. For 300000 the value is 0, so the type becomes 0 too.
  constexpr std::int64_t typeUnit = 100'000;
  const std::int64_t value = item._suit % typeUnit;
  return item._suit > 0 && value ? std::pair(static_cast<int>(item._suit / typeUnit), value) : std::pair(0, value);
}

std::map<int, std::int64_t> extremeOptions(int baseId) {
  std::map<int, std::int64_t> options;
  const std::string every = mydb_equipattr_tbl[mydb_item_equip_tbl[baseId]["极品精炼属性"]]["定向洗炼"];
  // The entry 3-12 allows type 3 up to the limit in row 12. Entries without exactly two parts are
  // skipped, and a repeated type keeps its last limit.
  for (const Cell entry : Split(every, "|"))
    if (const Pieces pair = Split(entry, "-"); pair.size() == 2)
      options[pair[0]] = mydb_equipattrvalue_tbl[pair[1].integer()]["数值上限"].integer();
  return options;
}

bool isExtreme(const ItemRecord& item) {
  const auto [type, value] = extremeAttribute(item);
  const auto options = extremeOptions(item.dwBaseID);
  const auto cap = options.find(type);
  return cap != options.end() && value >= cap->second;
}

std::vector<Cost> extremeRefineCosts(int baseId, bool directed) {
  TableRow row = mydb_jipinjinglian_tbl[mydb_item_base_tbl[baseId]["等级需求|dwNeedLevel"].integer()];
  if (baseId == 0 && mydb_jipinjinglian_tbl.size() > 0) row = *mydb_jipinjinglian_tbl.begin();
  std::vector<Cost> costs = costsOf(row["消耗道具"]);
  // The minimum keeps resize from padding a shorter list with blank costs. The item for a directed
  // refinement comes after these.
  costs.resize(std::min<std::size_t>(costs.size(), 2));
  if (directed) costs.push_back({globalValue(Global::directedRefineItem), globalValue(Global::directedRefineCount).integer()});
  return costs;
}

void send_msg_20_152(std::int64_t item, int attributeType) {
  dungeons::ExtremeRefine refine;
  refine.set_i64itemid(item);
  refine.set_attrtype(attributeType);
  send(refine);
}
