// The panel beside the world in the mine cave: how many ores are left, and when new ones appear.
#include "base/screen.h"
#include "base/server_clock.h"
#include "screens/kit/map_panel.h"
#include "state/help_texts.h"
#include "state/spring_mine.h"
#include "state/timed_events.h"
#include "world/map.h"
#include "world/roles.h"

namespace {

using namespace COLOR_RICH;
constexpr Ink white{20, White}, green{20, Green}, red{20, Red};

// Writes a label and its number. The number is green while something is left and red at zero.
std::string count(const char* words, int number) {
  return white(words) + markup(20, number > 0 ? Green : Red, std::to_string(number));
}

class MiningInside : public MapPanel {
 public:
  MiningInside()
      : MapPanel({.layout = "挖矿2",
                  .leave = Tag("leave"),
                  .question = white("是否确认退出活动地图?"),
                  .onLeave = [] { send_msg_21_7(OA_SPRINGMINE); },
                  .fold = Tag("fold"),
                  .folds = Tag("panel"),
                  .tabs = {{Tag("mine"), Tag("state")}, {Tag("help"), Tag("rules")}}}) {
    constexpr int help = 10;
    list("rules").write(mydb_shuoming_tbl[help]["文本内容"]);
    listen(springMineChanged, [this] { update(); });
    // The counts change only when springMineChanged fires, but the two countdowns run on by
    // themselves, so their lines are written again every second.
    every(1, [this] { tellTimes(); });
    update();
  }

  void update() override {
    // mineAround points to an optional record. Until that has a value there is nothing to show,
    // and reading it would be undefined behaviour.
    if (!*mineAround) return;
    write("ores", count("原矿石剩余数量：", (*mineAround)->ores));
    write("rare ores", count("稀有原矿剩余数量：", (*mineAround)->rareOres));
    write("digs", count("今日剩余采矿次数：", (*mineAround)->digtimes));
    tellTimes();
  }

 private:
  // Called by the timer as well as by update(), so it has to check for itself that the record
  // exists.
  void tellTimes() const {
    const std::optional<MiningMapRecord>& mine = *mineAround;
    if (!mine) return;
    // The guard only counts as present when the server says so, even if the countdown is over.
    const auto left = static_cast<double>(mine->bossrefreshtime - server.time() - 1);
    write("guard", white("矿洞守卫刷新：") + (mine->bossalive ? green("可击杀") : red(g_GetActivitFormatTime(left))));
    // Seconds are rounded up to whole minutes: 61 seconds give 2 minutes, 60 give 1, and only 0
    // gives 0.
    write("new ores", green(std::to_string((secondsUntilOres() + 59) / 60)) + white("分钟后刷新原矿"));
  }
};

// Opened through its slot, the panel first gets a sample state, because update() writes nothing
// while the record is empty.
Slot<MiningInside> panel{[] {
  *mineAround = {.ores = 4, .rareOres = 2, .digtimes = 10, .bossalive = true};
  return panel.open();
}};

// The same mark of the map decides in both places below: whether the panel belongs beside the
// world, and whether touching an npc means digging.
PanelPlace place{panel, [] { return Map_GetNowMapData().nSpecialMark == MapMark::springMine; }, [] { return panel.open(); }};
// The ores in the cave are npcs. Touching one digs it, and its crettypeid tells digOre which one
// is meant.
const Listening ores = npcTouched.listen([](const RoleRef<Role>& npc) {
  if (Map_GetNowMapData().nSpecialMark == MapMark::springMine) digOre(npc->crettypeid);
});

}  // namespace
