// Lists the floors of the dream land with the number of their bosses.
#include "base/screen.h"
#include "base/server_clock.h"
#include "screens/bosses.h"
#include "state/brewing.h"
#include "world/world.h"

namespace {

using namespace COLOR_RICH;

constexpr int lastFloor = 3;  // it is on another server, and its bosses aren't known here

class FloorRow : public Row<int> {
 public:
  FloorRow() : Row("BOSS幻境3") {
    hide({"go", "head frame"});
    // There is no head in these rows, so the texts begin further left.
    for (const Tag line : {Tag("name"), Tag("level"), Tag("standing")}) widget(line)->setSize({544, 28});
    widget("name")->setPosition(24, 96);
    widget("level")->setPosition(24, 66);
    widget("standing")->setPosition(24, 36);
  }

  void draw(const int& floor) override {
    write("name", markup(22, White, "醉酒梦境" + g_numChangeCharacter(floor) + "层"), Align::centre);
    if (floor == lastFloor) {
      write("level", markup(20, White, "当前BOSS存活数量：") + markup(20, Red, "进入地图查看"));
      write("standing", markup(20, White, "最近BOSS刷新时间：") + markup(20, Red, "进入地图查看"));
      return;
    }
    const auto& all = SevenSoulInfo->BossSingleInfo;
    const SevenSoulRecord::Bosses bosses = floor <= static_cast<int>(all.size()) ? all[floor - 1] : SevenSoulRecord::Bosses();
    const double left = bosses.refreshtime ? static_cast<double>(bosses.refreshtime - server.time()) : 0;
    write("level", markup(20, White, "当前BOSS存活数量：") + markup(20, bosses.bossnum > 0 ? Green : Red, bosses.bossnum));
    write("standing", markup(20, White, "最近BOSS刷新时间：") +
                          markup(20, left > 0 ? Red : Green, formatTime(std::max(left, 0.), "[hh]:[mm]:[ss]")));
  }
};

class DrunkDreamLand_Boss : public Page {
 public:
  DrunkDreamLand_Boss() : Page("BOSS幻境2") {
    onTap("close", Sound::close, [this] { close(); });
    listen(mapChanged, [this] { close(); });  // the hero has changed the floor or left the dream land
    picture("title", "res/UIEditor/Ostrel/qipo/bossshuax.png");
    listen(dreamBossesChanged, [this] { update(); });
    every(1, [this] { update(); });
    update();
  }
  void update() override { list("bosses").renew<FloorRow>(std::vector{1, 2, lastFloor}, {.gap = 3}); }
};

Slot<DrunkDreamLand_Boss> page;

}  // namespace

NodeRef UI_DrunkDreamLand_Boss() { return page.open(); }
