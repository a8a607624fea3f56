#include "state/brewing.h"

#include "base/messages.h"
#include "proto/logic.pb.h"

namespace {

const On<logic::SevenSouls> told{[](const logic::SevenSouls& told) {
  SevenSoulInfo->bactived = told.bactived();
  SevenSoulInfo->curdrunkval = told.curdrunkval();
  SevenSoulInfo->curwinemax = told.curwinemax();
  SevenSoulInfo->floordailygot = {told.floordailygot().begin(), told.floordailygot().end()};
  sevenSoulsChanged();
}};

const On<logic::DreamLandBosses> bosses{[](const logic::DreamLandBosses& told) {
  const auto read = [](const logic::DreamLandBosses::Floor& floor) {
    return SevenSoulRecord::Bosses{floor.bossnum(), floor.refreshtime()};
  };
  if (told.has_here()) {
    SevenSoulInfo->here = read(told.here());
    return dreamBossesChanged();
  }
  SevenSoulInfo->BossSingleInfo.clear();
  for (const auto& floor : told.floors()) SevenSoulInfo->BossSingleInfo.push_back(read(floor));
  dreamBossesTold();
}};

}  // namespace

void activateSevenSouls() {
  logic::pbQuerySevenSoulOpt query;
  query.set_operation(1);
  send(query);
}
void send_msg_stQueryDDLBossInfo() { send(logic::QueryDreamLandBosses()); }
void send_msg_2_135(int activity) {
  logic::LeaveCrossServerEvent leave;
  leave.set_type(activity);
  send(leave);
}
