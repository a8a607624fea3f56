#include "state/break_sky.h"

#include "base/messages.h"
#include "proto/dungeons.pb.h"
#include "proto/festivals.pb.h"
#include "state/bosses.h"

namespace {

const On<dungeons::BreakSky> told{[](const dungeons::BreakSky& told) {
  if (told.has_stage()) {
    breakSky->stage = told.stage();
    breakSky->won = told.won();
  }
  // `times` is always complete, but a message about the stage alone leaves it out.
  if (!told.has_stage() || told.times_size()) breakSky->times = {told.times().begin(), told.times().end()};
  breakSkyChanged();
}};

}  // namespace

// The tables have only the picture of the boss's name in common; if that is missing, the first boss with the same model is taken.
TableRow bossOfBreakSky(const TableRow& stage) {
  TableRow alike;
  for (const TableRow boss : mydb_boss_tbl) {
    if (!stage["文字ID"].empty() && boss["BOSS名称美术字"] == stage["文字ID"]) return boss;
    if (!alike && boss["BOSS模型|BossModel"] == stage["模型ID"]) alike = boss;
  }
  return alike;
}

int g_GetCTGBossFBTimes(int stage) {
  const auto fought = breakSky->times.find(stage);
  return fought == breakSky->times.end() ? 0 : fought->second;
}

void send_msg_2_143() { send(festivals::QueryBreakSky()); }
void send_msg_2_139(int stage) {
  festivals::EnterBreakSky request;
  request.set_stage(stage);
  send(request);
}
