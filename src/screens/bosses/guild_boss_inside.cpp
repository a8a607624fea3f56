// Beside the world on the map of a guild's boss.
#include "base/map.h"
#include "base/screen.h"
#include "base/world.h"
#include "screens/kit/map_panel.h"
#include "screens/world.h"
#include "state/bosses.h"
#include "state/guild_bosses.h"
#include "state/travel.h"

namespace {

using namespace COLOR_RICH;

constexpr int exitButton = 15933, bossLine = 4300, guildLine = 3242, timeLine = 8039, rules = 19477;

void goToMainCity() {
  constexpr int mainCity = 1006;
  const TableRow city = mydb_mapinfo_tbl[mainCity];
  const Place place{mainCity, {city["传送点坐标X|dwTransmitx"], city["传送点坐标Y|dwTransmity"]}};
  travel({.to = place, .flight = place});
}

class GuildBossInside : public MapPanel {
 public:
  GuildBossInside()
      : MapPanel({.layout = "夜战王城",
                  .leave = exitButton,
                  .onLeave = goToMainCity,
                  .fold = 39956,
                  .folds = 52180,
                  .foldSeconds = 1,
                  .tabs = {{49773, 10}, {9445, rules}}}) {
    write(18981, "活动");
    write(28334, "规则");
    write(rules, mydb_clanboss_tbl[1]["侧边栏规则说明"]);
    listen(guildBossHereChanged, [this] { update(); });
    update();
  }

  void update() override {
    const auto& here = GuildBossInfo->here;
    write(bossLine, markup(20, BGold, " BOSS：") +
                        markup(20, Purple, shownName(mydb_boss_tbl[here.bossid]["BOSS名称|BossName"])));
    write(guildLine, markup(20, BGold, " 归属行会：") + markup(20, Blue, plainText(here.clanname)));
    showTime(timeLine, here.endsAt - runTime(), [](double left) {
      return markup(20, BGold, "活动剩余时间：") + markup(20, Green, formatTime(left));
    });
  }

 private:
  void closed() override {
    MapPanel::closed();
    CloseUI_DieAndRelive();
  }
};

Slot<GuildBossInside> panel;
const Listening told = guildBossHereChanged.listen([] { showMapPanel(panel.open()); });
const Listening gone = mapEntered.listen([] { panel.close(); });

}  // namespace
