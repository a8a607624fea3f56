// The panel beside the world on a recharge map: its description, the exit, and its bosses.
#include <algorithm>

#include "base/levels.h"
#include "base/screen.h"
#include "screens/kit/map_panel.h"
#include "screens/kit/monster_model.h"
#include "screens/kit/waiting.h"
#include "screens/recharge_map.h"
#include "state/known_maps.h"
#include "state/recharge_maps.h"
#include "state/travel.h"
#include "world/map.h"

namespace {

using namespace COLOR_RICH;

class BossRow : public Row<RechargeBoss> {
 public:
  BossRow() : Row("BOSS幻境3") { hide({"go"}); }
  void draw(const RechargeBoss& boss) override {
    const TableRow monster = mydb_monster_tbl[boss.itemid];
    write("name", markup(20, White, shownName(monster["MonsterName"])));
    write("level", markup(20, White, ReincarnationInfo.getShowLv(monster["Level"]).text + "级"));
    picture("head", headIcon(monster["HeadID"]));
    // itemcount holds the seconds until the boss returns; from zero down he is there.
    const bool there = boss.itemcount <= 0;
    // Rounds up to whole minutes, so that a boss who is still away never shows 0: 1 second gives 1
    // minute, 60 give 1 and 61 give 2.
    write("standing", there ? markup(20, Green, "(已刷新)")
                            : markup(20, Red, "(" + std::to_string((boss.itemcount + 59) / 60) + "分钟后刷新)"));
    widget("head frame")->setLook(there ? Look::plain : Look::grey);
  }
};

// The page asks for the bosses once, when it is built, and fills the list whenever they are told.
class RechargeMap_Boss : public Page {
 public:
  RechargeMap_Boss() : Page("BOSS幻境2") {
    onTap("close", Sound::close, [this] { close(); });
    picture("title", "res/UIEditor/Ostrel/boos/bossshuaxin.png");
    listen(rechargeBossesTold, [this](std::vector<RechargeBoss> bosses) {
      // Sorting by id keeps the rows in the same order whatever the order of the answer. The
      // listener takes the list by value and may therefore sort it and move it on.
      std::ranges::sort(bosses, {}, &RechargeBoss::itemid);
      waiting.end();
      list("bosses").renew<BossRow>(std::move(bosses), {.gap = 6});
    });
    waiting.ask(send_msg_chongzhimapBoss);
  }

 private:
  Waiting waiting{*this, "bosses"};
};
Slot<RechargeMap_Boss> bosses;

// Finds the entry by its map, not by its key. A map without an entry gives an empty row, whose key
// place takes as a no.
TableRow rowOf(int mapId) {
  for (const TableRow row : mydb_chongzhimap_tbl)
    if (row["地图"] == mapId) return row;
  return {};
}

// Needs the row of a recharge map, as the picture of the prize comes from it. Leaving means
// travelling to the main city.
class RechargeMap_Inside : public MapPanel {
 public:
  explicit RechargeMap_Inside(const TableRow& map)
      : MapPanel({.layout = "充值地图",
                  .leave = Tag("leave"),
                  .question = "",
                  .onLeave = [] { send_msg_queryFlyMove(maps::mainCity); },
                  .fights = true}) {
    onTap("bosses", [] { PushUI(UI_RechargeMap_Boss()); });
    picture("prize", "res/UIEditor/Ostrel/lianzhanFB/" + map["奖励图片"]);
  }
};
Slot<RechargeMap_Inside> panel{[] { return panel.open(mydb_chongzhimap_tbl[1]); }};

// The row is looked up again at opening, when the condition has already established that the map
// has one.
PanelPlace place{panel, [] { return rowOf(Map_GetNowMapData().MapID).key(); },
                 [] { return panel.open(rowOf(Map_GetNowMapData().MapID)); }};

}  // namespace

NodeRef UI_RechargeMap_Boss() { return bosses.open(); }
