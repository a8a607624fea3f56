// Lists when the bosses of the secret realm return, by floors.
#include <algorithm>

#include "base/levels.h"
#include "base/screen.h"
#include "base/server_clock.h"
#include "screens/dragon_ridge.h"
#include "screens/kit/monster_model.h"
#include "screens/kit/tabs.h"
#include "state/dragon_ridge.h"

namespace {

using namespace COLOR_RICH;

// The list is built from the monster table for the floor of the chosen tab, and each boss gets its
// time of return from the shared ridgeBosses. It is shown anew when another tab is chosen and
// renewed every half second, so that the countdowns move and new server data appears without a
// listener.
class BossRow : public Row<RidgeBoss> {
 public:
  BossRow() : Row("魔龙岭秘境1") {}
  void draw(const RidgeBoss& boss) override {
    const TableRow monster = mydb_monster_tbl[boss.nID];
    picture("head", headIcon(monster["HeadID"]));
    write("name", shownName(monster["MonsterName"]));
    write("level", ReincarnationInfo.getShowLv(monster["Level"]).text + "级");
    // With 754 seconds left the row says 12 minutes, because the division drops the rest; with 42
    // left it counts in seconds.
    const std::int64_t left = boss.nTime - server.time();
    if (left <= 0) write("state", markup(20, Green, "(已刷新)"));
    else
      write("state",
            markup(20, Red,
                   left >= 60 ? "(" + std::to_string(left / 60) + "分钟后刷新)" : "(" + std::to_string(left) + "秒后刷新)"));
  }
};

class MoLongLing_BossInfo : public Page {
 public:
  MoLongLing_BossInfo() : Page("魔龙岭秘境") {
    onTap("close", Sound::close, [this] { close(); });
    list("bosses")->showBar(false);
    showFloor();
    every(0.5, [this] { list("bosses").renew<BossRow>(bosses(), {.gap = 5}); });
  }

 private:
  // Returns the bosses of the chosen floor. The server only mentions those that are waiting to return; all others are there.
  std::vector<RidgeBoss> bosses() const {
    std::vector<RidgeBoss> found;
    for (const TableRow row : mydb_dragonridgemonster_tbl) {
      // Tabs count from 0 and the floors in the table from 1, so the first tab selects the rows
      // with floor 1.
      if (row["秘境层数"] != floors.chosen() + 1) continue;
      const int id = row["怪物ID"];
      const auto boss = std::ranges::find(*ridgeBosses, id, &RidgeBoss::nID);
      // A boss that the server doesn't mention gets time 0. That lies before the server's present
      // time, so its row says that the boss is back.
      found.push_back({id, boss == ridgeBosses->end() ? 0 : boss->nTime});
    }
    return found;
  }
  void showFloor() { list("bosses").show<BossRow>(bosses(), {.gap = 5}); }

  const Tabs floors{*this, "floors", {"秘境1层", "秘境2层", "秘境3层", "秘境4层", "秘境5层"}, [this](int) { showFloor(); }};
};

Slot<MoLongLing_BossInfo> page{[] {
  *ridgeBosses = {{32101, server.time() + 754}, {32102, server.time() + 42}};
  return page.open();
}};

}  // namespace

NodeRef UI_MoLongLing_BossInfo() { return page.open(); }
