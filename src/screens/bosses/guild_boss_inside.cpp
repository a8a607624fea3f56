// The panel beside the world on the map of a guild boss.
#include "base/screen.h"
#include "screens/kit/map_panel.h"
#include "state/bosses.h"
#include "state/guild_bosses.h"
#include "state/known_maps.h"
#include "state/quests.h"
#include "state/travel.h"
#include "world/map.h"

namespace {

using namespace COLOR_RICH;
constexpr Ink brightGold{20, BGold}, purple{20, Purple}, red{20, Red};

void goToMainCity() {
  const Place place{maps::mainCity, entranceOf(maps::mainCity)};
  travel({.to = place, .arrive = [] { MissionInfo->RefreshAutoMission(); }, .flight = place});
}

class GuildBossInside : public MapPanel {
 public:
  GuildBossInside()
      : MapPanel({.layout = "夜战王城",
                  .leave = Tag("leave"),
                  .onLeave = goToMainCity,
                  .fold = Tag("fold"),
                  .folds = Tag("panel"),
                  .foldSeconds = 1,
                  .tabs = {{Tag("event tab"), Tag("event")}, {Tag("rules tab"), Tag("rules")}},
                  .fights = true}) {
    write("event tab text", "活动");
    write("rules tab text", "规则");
    write("rules", mydb_clanboss_tbl[1]["侧边栏规则说明"]);
    listen(guildBossHereChanged, [this] { update(); });
    listen(guildBossesChanged, [this] {
      // Keeps the state from before this change, as a kill can be told only by the step from open
      // to closed.
      const bool wasAlive = std::exchange(isAlive, GuildBossInfo->openedBy != 0);
      // The second of tolerance keeps a boss whose time has just run out from counting as killed:
      // with endsAt at 100 and the clock at 99.5, 100 < 100.5 holds.
      const bool ranOutOfTime = GuildBossInfo->here.endsAt < runTime() + 1;
      hasFallen = !isAlive && (hasFallen || (wasAlive && !ranOutOfTime));  // until the next one is summoned
      // `wasAlive` limits the message to the moment of the fall; later changes keep hasFallen but
      // don't announce it again.
      if (wasAlive && hasFallen) PushMsg(bossName() + "已被击杀");
      update();
    });
    update();
  }

  void update() override {
    const auto& here = GuildBossInfo->here;
    write("boss", brightGold(" BOSS：") + purple(bossName()) + (hasFallen ? red(" 已击杀") : ""));
    write("guild", brightGold(" 归属行会：") + markup(20, Blue, plainText(here.clanname)));
    showTime(Tag("time"), here.endsAt - runTime(),
             [](double left) { return brightGold("活动剩余时间：") + markup(20, Green, formatTime(left)); });
  }

 private:
  static std::string bossName() { return std::string(shownName(mydb_boss_tbl[GuildBossInfo->here.bossid]["BOSS名称|BossName"])); }
  // Starts from the present state, so a panel opened after the boss has gone doesn't report a kill
  // that it hasn't witnessed.
  bool isAlive = GuildBossInfo->openedBy != 0;
  bool hasFallen = false;
};

Slot<GuildBossInside> panel;
// The panel belongs on the screen while `here` has a boss id other than 0; the last function
// empties `here`.
PanelPlace place{panel, [] { return GuildBossInfo->here.bossid; }, [] { return panel.open(); }, guildBossHereChanged,
                 [] { GuildBossInfo->here = {}; }};

}  // namespace
