/*
 * Keeps the records of the brewery and the land of dreams up to date, and sends the hero's
 * requests. The server's messages overwrite the records first and fire an event afterwards, so
 * that listeners read the new values. The brewery's own state comes through its growth levels: the
 * rules are declared here, and its flag is copied when that function grows.
 */
#include "state/brewing.h"

#include "base/messages.h"
#include "base/per_login.h"
#include "proto/logic.pb.h"
#include "state/amounts.h"

namespace {

const Table mydb_niangjiu_tbl{"niangjiu"};
const TableIndex niangjiu_tbl_index{mydb_niangjiu_tbl, {"类型"}};  // a wine's levels, one after the other

const Listening brewed = hasGrown.listen([](FunctionId function, int) {
  if (function == brewing.rules.function) MakeWineInfo->active = brewing.level(breweryOpen);
});

const OnRecord<logic::SevenSouls> told{[](const logic::SevenSouls& told) {
  SevenSoulInfo->bactived = told.bactived();
  SevenSoulInfo->curdrunkval = countOf(told.curdrunkval());
  SevenSoulInfo->curwinemax = countOf(told.curwinemax());
  SevenSoulInfo->floordailygot = {told.floordailygot().begin(), told.floordailygot().end()};
  sevenSoulsChanged();
}};

const On<logic::DreamLandBosses> bosses{[](const logic::DreamLandBosses& told) {
  const auto read = [](const logic::DreamLandBosses::Floor& floor) {
    constexpr std::int64_t never = 9999999999;
    // The time 9999999999 stands for no further boss and becomes 0 without being converted.
    return SevenSoulRecord::Bosses{floor.bossnum(), floor.refreshtime() == never ? 0 : momentTold(floor.refreshtime())};
  };
  // A message about the hero's floor returns early, which keeps the list of the other floors.
  if (told.has_here()) {
    SevenSoulInfo->here = read(told.here());
    return dreamBossesChanged();
  }
  SevenSoulInfo->BossSingleInfo.clear();
  for (const auto& floor : told.floors()) SevenSoulInfo->BossSingleInfo.push_back(read(floor));
  dreamBossesChanged();
}};

}  // namespace

const Growing brewing{{
    .function = features::brewing,
    .places = 2,
    .row =
        [](int wine, int level) {
          // Level 1 is the first row, so level 3 reads levels[2]. Level 0, or one past the last,
          // gives an empty row.
          const std::vector<TableRow>& levels = niangjiu_tbl_index.all(wine);
          return level >= 1 && level <= std::ssize(levels) ? levels[level - 1] : TableRow();
        },
    .gives = [](const TableRow&, int) { return Attributes(); },
    .costs = [](const TableRow& row) { return costsOf(row["消耗道具"]); },
    .title = "页签名称",
}};

Sent send_msg_pbQueryMakeWineOpt(eMakeWineOptType operation, int wine) {
  logic::pbQueryMakeWineOpt query;
  query.set_operation(operation);
  query.set_type(wine);
  return send(query);
}

void activateSevenSouls() {
  logic::pbQuerySevenSoulOpt query;
  query.set_operation(1);
  send(query);
}
Sent send_msg_stQueryDDLBossInfo() { return send(logic::QueryDreamLandBosses()); }
