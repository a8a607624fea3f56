// The panel beside the world in the dream land: the hero's gains there, the bosses, and his team.
#include "base/screen.h"
#include "base/server_clock.h"
#include "screens/bosses.h"
#include "screens/kit/map_panel.h"
#include "screens/kit/team_list.h"
#include "state/brewing.h"
#include "state/entrances.h"
#include "state/team.h"
#include "state/timed_events.h"
#include "world/map.h"
#include "world/roles.h"

namespace {

using namespace COLOR_RICH;

const Table mydb_zuijiumengjing_tbl{"zuijiumengjing"};

// Looks for the row whose map id is that of the present map. On a map that isn't in the table the
// result is an empty row.
TableRow presentFloor() {  // the row of this map; the entrance is floor 0
  for (const TableRow row : mydb_zuijiumengjing_tbl)
    if (row["地图id"] == Map_GetNowMapData().MapID) return row;
  return {};
}

// The flag `true` marks leaving; DrunkDreamLand_Npc sends the same message with `false` to enter a
// floor.
void wakeUp(int floor) {
  if (floor == EDDLF_4)  // this floor is on another server
    send_msg_2_135(BS_AT_DRUNKDREAMLAND);
  else send_msg_stQueryDDLEnter(floor, true);
}

// One class serves the entrance and the floors. On EDDLF_1 only the button for the bosses is
// shown, and on the other floors the folding panel with the gains and the team takes its place.
class DrunkDreamLand_Inside : public MapPanel {
 public:
  // The handler for leaving captures the parameter `floor`. The member of that name is initialised
  // only after the base class, so it couldn't be used here.
  explicit DrunkDreamLand_Inside(int floor)
      : MapPanel({.layout = "醉酒梦境",
                  .leave = Tag("leave"),
                  .question = markup(20, Red, "是否确认退出活动地图？"),
                  .onLeave = [floor] { wakeUp(floor); },
                  .fold = Tag("fold"),
                  .folds = Tag("panel"),
                  .tabs = {{Tag("info tab"), Tag("info")}, {Tag("team tab"), Tag("team")}},
                  .fights = floor != EDDLF_1}),
        floor(floor) {
    onTap("bosses", [] { send_msg_stQueryDDLBossInfo().thenOpen([] { PushUI(UI_DrunkDreamLand_Boss()); }); });
    const bool inside = floor != EDDLF_1;
    show({"panel", "fold"}, inside);
    showIf(!inside, "bosses");
    showIf(floor != EDDLF_2, "team tab");
    listen(sevenSoulsChanged, [this] { update(); });
    listen(dreamBossesChanged, [this] { showBosses(); });
    listen(teamChanged, [this] { showTeam(list("team")); });
    listen(heroChanged, [this] { showTeam(list("team")); });
    showTeam(list("team"));
    showBosses();
    update();
  }

  // Shows what was gained on this floor today, cut off at the daily limit: with a limit of 500 and
  // 620 found, the text is "500/500" and the bar is full. A floor for which the record has no
  // entry yet counts as 0.
  void update() override {
    const int most = mydb_zuijiumengjing_tbl[floor]["每日获取资源上限"];
    const auto& found = SevenSoulInfo->floordailygot;
    const int today = std::min(floor < static_cast<int>(found.size()) ? found[floor] : 0, most);
    const Ref<Image> bar = widget<Image>("essence fill");
    // The divisor is at least 1, so a limit of 0 gives an empty bar and no division by zero.
    bar->showLeft(bar->size().width * static_cast<float>(today) / static_cast<float>(std::max(most, 1)));
    write("essence text", std::to_string(today) + "/" + std::to_string(most));
  }

 private:
  void showBosses() {
    const SevenSoulRecord::Bosses& bosses = SevenSoulInfo->here;
    write("bosses alive", markup(20, White, "当前BOSS存活数量：") + markup(20, bosses.bossnum > 0 ? Green : Red, bosses.bossnum));
    // A refreshtime of 0 means that no time is set. It is shown as no time left, in green, and not
    // as a difference from the server's clock.
    showTime(Tag("time"), bosses.refreshtime ? static_cast<double>(bosses.refreshtime - server.time()) : 0, [](double left) {
      return markup(20, White, "最近刷新时间：") + markup(20, left > 0 ? Red : Green, formatTime(left, "[hh]:[mm]:[ss]"));
    });
  }

  const int floor;
};

Slot<DrunkDreamLand_Inside> panel{[] { return panel.open(EDDLF_3); }};
// The row's key is the number of the floor, which the panel keeps unchanged, so another floor
// needs a new panel.
PanelPlace place{panel, [] { return int(presentFloor()["地图id"]); }, [] { return panel.open(int(presentFloor().key())); }};

}  // namespace
