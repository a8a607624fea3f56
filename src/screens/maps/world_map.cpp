// The map of the world. A tap on a region takes the hero there.
#include "base/screen.h"
#include "screens/dialogs.h"
#include "screens/kit/asker.h"
#include "screens/maps.h"
#include "screens/maps/map_goals.h"
#include "screens/sieges.h"
#include "state/known_maps.h"
#include "state/travel.h"
#include "world/map.h"
#include "world/roles.h"
#include "world/world.h"

namespace {

struct Region {
  int map;
  const char* levels;  // shown if the map table doesn't say them
};
// The regions, numbered from 1 as in the map table's column "世界地图显示".
constexpr Region regions[] = {
    {maps::peachVillage, "1~5级"}, {maps::mainCity, "5~20级"}, {2020, "20~25级"},      {maps::gooseSlope, "20~25级"},
    {maps::blackFerry, "30~40级"}, {2030, "40~45级"},          {2050, "45~55级"},      {2040, "55~60级"},
    {maps::oldCity, "60~70级"},    {2060, "70~100级"},         {2090, "2转81~2转100"}, {2080, "98~1转100"},
    {2100, "3转81~3转100"},        {2110, "4转81~4转100"},     {2120, "5转81~5转100"}, {2130, "6转81~6转100"},
    {2140, "7转81~7转100"},        {maps::peak, "巅峰1级~"},
};

class InsideWorldMap : public Page {
 public:
  InsideWorldMap() : Page("地图1") {
    onTap("close", Sound::close, [this] { close(); });
    onTap("here", Sound::open, [this] {
      close();
      PushUI(UI_WorldMap());
    });
    for (int number = 1; number <= std::ssize(regions); ++number) {
      const Region& region = regions[number - 1];
      const TableRow map = mydb_mapinfo_tbl[region.map];
      showIf(static_cast<bool>(map), nth("region", number));
      write(nth("region name", number), g_LimitStrLength(shownName(map["MapName"]), 8));
      onTap(nth("region", number), [this, &region] { tapped(region); });
    }
    InsideWorldMap_UpdateMePos(Map_GetNowMapData().MapID);
    listen(mapEntered, [this] { close(); });
    listen(heroChanged, [this] { update(); });
    update();
  }

  void update() override {
    for (int number = 1; number <= std::ssize(regions); ++number) {
      const Region& region = regions[number - 1];
      const TableRow map = mydb_mapinfo_tbl[region.map];
      const std::string levels = map["巅峰等级限制"] > 0 ? "" : levelsOf(map);  // the table has no range of peak levels
      write(nth("levels", number),
            markup(17, isTooHard(map) ? COLOR_RICH::Red : COLOR_RICH::White, levels.empty() ? region.levels : levels));
    }
  }

 private:
  void InsideWorldMap_UpdateMePos(int mapId) {
    const int number = mydb_mapinfo_tbl[mapId]["世界地图显示"];
    if (number < 1 || number > std::ssize(regions)) return;
    here = &regions[number - 1];
    const NodeRef button = widget(nth("region", number));
    Image& marker = widget("painting")->addNew<Image>();
    marker.show("res/UIEditor/Ostrel/MAP/me.png");
    marker.setSize({44, 40});
    marker.setPosition(button->position() + Vec2{0, button->size().height / 2 + 22});
    marker.run(repeated(jump(1, 30), forEver));
  }

  void tapped(const Region& region) {
    if (siegeForbids()) return;
    if (&region == here) return PushMsg("您目前已经身处该地图区域了");
    const OutlivesAsker question;
    PushUI(UI_CommonTipBox(
        markup(20, COLOR_RICH::White, "您确定要传送至" + mydb_mapinfo_tbl[region.map]["MapName"] + "吗？"),
        // The page may have closed by now, but the player's answer still counts.
        {.onOk = [&region, closes = whileOpen([this] { close(); })] { setOut(region, closes); }, .align = Align::centre}));
  }

  // The page stays open if the hero can't go there.
  static void setOut(const Region& region, const std::function<void()>& close) {
    const std::shared_ptr<const Road> before = roadAhead();
    sentBy([&region] { travelToMap(region.map); }).whenEnded([before, close](bool) {
      if (roadAhead() && roadAhead() != before) close();  // he is on his way
    });
  }

  const Region* here = nullptr;
};

Slot<InsideWorldMap> page;

}  // namespace

NodeRef UI_InsideWorldMap() { return page.open(); }
