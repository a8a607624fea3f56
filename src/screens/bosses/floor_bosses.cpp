// Lists the bosses of the floor on which the hero is.
#include "base/request_end.h"
#include "base/screen.h"
#include "screens/bosses.h"
#include "screens/bosses/floors.h"
#include "screens/world.h"
#include "state/boss_map.h"
#include "state/fighting.h"
#include "state/travel.h"
#include "world/map.h"
#include "world/world.h"

namespace {

using namespace COLOR_RICH;

class FloorBossRow : public Row<int> {
 public:
  FloorBossRow() : Row("BOSS幻境3") {
    onTap("go", [this] {
      // The cell is written as two numbers with a dash: "45-60" gives 45 and 60. It is combined
      // with the id of the present map, so the row is only right for bosses of the floor on which
      // the hero stands.
      const Pieces cell = Split(bosshuanjing_tbl_index(entry())["BOSS刷新坐标"], "-");
      travel({.to = {Map_GetNowMapData().MapID, {cell[0], cell[1]}}, .arrive = fightHere, .shoe = Road::notHere});
      showWorld();
    });
  }

  void draw(const int& boss) override {
    drawFloorBoss(*this, boss);
    // The button needs coordinates from the table of the illusion realm, so the bosses of the dark
    // hall don't get it.
    showIf(bossKind(boss) == illusionBoss, "go");
    const BossState* state = bossState(boss);
    // Without a state there is no time to tell, so the text stays empty and the head isn't greyed.
    if (!state) return writeStanding(*this, "", true);
    const bool there = state->dwTime() <= 0;
    writeStanding(*this,
                  there ? markup(20, Green, "(已刷新)") : markup(20, Red, "(" + std::to_string(state->minutes()) + "分钟后刷新)"),
                  there);
  }
};

class FantasyBossInfo : public Page {
 public:
  FantasyBossInfo(int kind, int floor) : Page("BOSS幻境2"), kind(kind), floor(floor) {
    onTap("close", Sound::close, [this] { close(); });
    listen(mapChanged, [this] { close(); });  // the list is for the previous floor
    picture("title", kind == darkHallBoss ? "res/UIEditor/Ostrel/boos/weizhizi.png"
                                          : "res/UIEditor/Ostrel/boos/huan" + std::to_string(floor) + ".png");
    listen(bossesChanged, [this] { update(); });
    update();
  }
  void update() override { list("bosses").renew<FloorBossRow>(bossesOnFloor(kind, floor), {.gap = 5}); }

 private:
  const int kind, floor;
};

Slot<FantasyBossInfo> page{[] { return UI_FantasyBossInfo(illusionBoss, 1); }};

// Opens the list once the answer to a question with floorList has come, but not if the hero is no
// longer on a boss map or the answer is late. The field `boss` holds the floor here.
const Listening listed = bossesTold.listen([](const BossQuestion& asked) {
  if (asked.floorList && *bossMap && !isLate()) PushUI(UI_FantasyBossInfo(asked.kind, asked.boss));
});

}  // namespace

NodeRef UI_FantasyBossInfo(int kind, int floor) { return page.open(kind, floor); }
