/*
 * Checks the two maps that a player travels by, the world map with its regions and the local map
 * of the place where the hero is. The fixture enters the practice world, and each test then opens
 * a screen, taps it by tag, words or point, and looks at the hero's map, the road ahead of him or
 * his used flights. LocalMap adds helpers that gather the labels of the local map and measure
 * where they lie. Flights decide how he travels: with some left he is taken there, without any he
 * walks.
 */
#include "base/levels.h"
#include "base/tables.h"
#include "base/text.h"
#include "client.h"
#include "plain_picture.h"
#include "player.h"
#include "practice/belongings.h"
#include "screens/maps.h"
#include "screens/sieges.h"
#include "state/daily_times.h"
#include "state/fighting.h"
#include "state/items.h"
#include "state/travel.h"
#include "world/map.h"
#include "world/world.h"

namespace {

constexpr Tag oldTown = "region9", mainCity = "region2";
constexpr Tag yes = "yes";

struct Maps : Client {
  Maps() { enterPracticeWorld(); }
};

TEST_F(Maps, ARegionOfTheWorldIsATapAway) {
  PushUI(UI_WorldMap());
  // The screen called WorldMap shows the local map. This button closes it and leads to
  // InsideWorldMap, where the regions are.
  tap("世界地图");
  EXPECT_FALSE(isOpen("WorldMap"));
  tap(mainCity);
  EXPECT_TRUE(reads("您目前已经身处该地图区域了"));
  *IN_NIGHTSIEGE = true;
  // The flag is global, so it is set for this one tap. If it stayed on, the journey below would be
  // refused as well.
  tap(oldTown);
  EXPECT_TRUE(reads("跨服战中无法进行该操作"));
  *IN_NIGHTSIEGE = false;
  tap(oldTown);
  EXPECT_TRUE(reads("您确定要传送至古城吗？"));
  tap(yes);
  pass(1);
  EXPECT_EQ(Map_GetNowMapData().MapName, "古城");
  EXPECT_FALSE(isOpen("InsideWorldMap"));
}

TEST_F(Maps, WhoWalksIntoAnotherMapMeanwhileIsStillTakenThere) {
  PushUI(UI_InsideWorldMap());
  tap(oldTown);
  // The hero changes maps while the question is still open, so the answer below has to work from a
  // place other than the one where it was asked.
  enterMap(1007, {20, 20});
  tap(yes);
  pass(2);
  EXPECT_EQ(Map_GetNowMapData().MapName, "古城");
}

TEST_F(Maps, TheWorldMapStaysOpenForWhoMayNotGoThere) {
  constexpr Tag forHigherLevels = "region11";
  for (const int flightsLeft : {3, 0}) {  // without flights, the client itself refuses
    SCOPED_TRACE(flightsLeft);
    (*VIP_RightTimes)[VIP_RIGHT::VR_FLYING] = {.nInsTimes = 3 - flightsLeft, .nMaxTimes = 3};
    // Messages of the first round are removed, or the second one could read the old refusal and
    // pass without a new one.
    G_MsgLayer().removeChildren();
    PushUI(UI_InsideWorldMap());
    tap(forHigherLevels);
    tap(yes);
    pass(0.5f);
    EXPECT_TRUE(reads("等级不足，无法进入该地图"));
    EXPECT_TRUE(isOpen("InsideWorldMap"));
  }
  // The last round has left him without flights, so the journey to a region that he may enter
  // becomes a walk.
  tap(oldTown);
  tap(yes);
  pass(0.5f);
  EXPECT_TRUE(reads("自动寻路中"));
  EXPECT_FALSE(isOpen("InsideWorldMap")) << "he walks";
}

TEST_F(Maps, NewYearHasItsFireworksInTheOldTown) {
  constexpr int icon = 23458, loudest = 804542;
  EXPECT_FALSE(shows(icon));
  travelToMap(1009);
  pass(1);
  tap(icon);
  const std::size_t before = G_HudLayer().children().size();
  // This piece leaves the bag without being lit. A smaller count alone must not start fireworks.
  spend(*player, {{loudest, 1}});
  pass(0.2f);
  EXPECT_EQ(G_HudLayer().children().size(), before) << "what is sold doesn't burn";
  const int left = PackageInfo.getBagItemNumNotInBaiTan(loudest);
  // The loop runs left + 1 times: with two pieces left it taps three times. After that the bag
  // must be empty and the window that tells where to get more must be open.
  for (int taps = 0; taps <= left; ++taps) {
    tap("燃放");  // the last tap is for the last one
    pass(0.3f);
    if (taps == 0) {
      EXPECT_GT(G_HudLayer().children().size(), before);
    }
  }
  EXPECT_EQ(PackageInfo.getBagItemNumNotInBaiTan(loudest), 0);
  EXPECT_TRUE(isOpen("BagItem_GainAll")) << "there are no more";
  pass(8);
}

TEST_F(Maps, WhoCanNotFlyWalksThere) {
  (*VIP_RightTimes)[VIP_RIGHT::VR_FLYING] = {.nInsTimes = 3, .nMaxTimes = 3};
  PushUI(UI_InsideWorldMap());
  tap(oldTown);
  tap(yes);
  // A flight would have ended by now, as in the tests above, so being in the same town shows that
  // he goes on foot.
  pass(1.5f);
  EXPECT_EQ(Map_GetNowMapData().MapName, "主城");
  EXPECT_TRUE(reads("自动寻路中"));

  // The first walk is ended here, so that the check for a road below speaks of the refused region
  // alone.
  halt();
  PushUI(UI_InsideWorldMap());
  tap(Tag("region11"));  // a region for heroes of a much higher level
  tap(yes);
  EXPECT_TRUE(reads("等级不足，无法进入该地图")) << "before he has walked to its border";
  EXPECT_FALSE(roadAhead());
}

TEST_F(Maps, TheWorldMapSaysForWhichLevelsItsRegionsAre) {
  constexpr int city = 2;  // the table names no levels for it
  PushUI(UI_InsideWorldMap());
  int named = 0;
  for (const TableRow map : mydb_mapinfo_tbl) {
    const int region = map["世界地图显示"];
    const Pieces range = Split(map["地图练级等级区间|LevelRange"], "|");
    // Skipped are maps that no region shows, the city, whose text is checked after the loop, and
    // maps with a limit in peak levels. The two parts of the range are used only after this line.
    if (!region || region == city || map["巅峰等级限制"]) continue;
    const std::string first = ReincarnationInfo.getShowLv(range[0]).text, last = ReincarnationInfo.getShowLv(range[1]).text;
    // The label may go on after the two levels, so just its beginning is compared.
    EXPECT_THAT(text(nth("levels", region)), testing::StartsWith(first + "~" + last)) << map["MapName"];
    ++named;
  }
  // Without this count the test would also pass if the loop had skipped every row.
  EXPECT_GT(named, 10);
  EXPECT_EQ(text(nth("levels", city)), "5~20级");
}

struct LocalMap : Maps {
  // Walks the whole tree below the map window and keeps each label that has text. The recursion
  // needs a std::function, because a lambda can't call itself by name. The pointers are good only
  // while the screen stays open.
  std::vector<const Label*> names() {
    std::vector<const Label*> found;
    const std::function<void(const Node&)> collect = [&](const Node& node) {
      if (const auto* label = dynamic_cast<const Label*>(&node); label && !label->text().empty()) found.push_back(label);
      for (const auto& child : node.children()) collect(*child);
    };
    collect(*findScreen("WorldMap")->root()->find("map"));
    return found;
  }
  // Returns the place of the text on the screen.
  static Rect room(const Label& label) {
    // A label's origin is the upper left corner of its text, and y grows upwards, so the height is
    // subtracted. A text of 40 by 20 at (100, 300) ends at (140, 280) and gives the rectangle
    // {100, 280, 40, 20}.
    const Vec2 corner = label.screenPoint({0, 0}), end = corner + Vec2{label.textSize().width, -label.textSize().height};
    return {corner.x, end.y, end.x - corner.x, corner.y - end.y};
  }
};

TEST_F(LocalMap, ItsNamesCanBeRead) {
  for (const int map : {1006, 1007, 1009, 1402, 2060, 2160}) {
    changeMap(map);
    PushUI(UI_WorldMap());
    pass(0.1f);
    const Node& window = *findScreen("WorldMap")->root()->find("map");
    const Vec2 low = window.screenPoint({0, 0});
    const std::vector<const Label*> all = names();
    EXPECT_GE(all.size(), 3u) << map;
    for (const Gate& gate : nowMap().gates)
      EXPECT_TRUE(reads(shownName(mydb_mapinfo_tbl[gate.DstMapID]["MapName"]), window)) << map << " to " << gate.DstMapID;
    for (const Label* name : all) {
      const Rect own = room(*name);
      // The whole text has to lie inside the window, because a name that sticks out would be cut
      // off.
      EXPECT_TRUE(own.x >= low.x && own.y >= low.y && own.right() <= low.x + window.size().width &&
                  own.top() <= low.y + window.size().height)
          << map << " cuts off " << name->text();
      for (const Label* other : all) {
        const Rect there = room(*other);
        // Two names are apart if one ends before the other begins on either axis, with one unit of
        // tolerance. A name that ends at 50 passes beside one that begins at 49, but not beside
        // one that begins at 48.
        const bool apart =
            own.right() <= there.x + 1 || there.right() <= own.x + 1 || own.top() <= there.y + 1 || there.top() <= own.y + 1;
        EXPECT_TRUE(name == other || apart) << map << ": " << name->text() << " lies on " << other->text();
      }
    }
    findScreen("WorldMap")->close();
  }
}

TEST_F(LocalMap, PeakMonstersBearTheirPeakLevels) {
  changeMap(2160);
  PushUI(UI_WorldMap());
  pass(0.1f);
  for (const char* level : {"(巅峰1级)", "(巅峰5级)", "(巅峰10级)"}) EXPECT_TRUE(reads(level)) << level;
}

TEST_F(LocalMap, ATapBesideSomebodyWalksThere) {
  PushUI(UI_WorldMap());
  pass(0.1f);
  const int flights = (*VIP_RightTimes)[VIP_RIGHT::VR_FLYING].nInsTimes;
  const NodeRef window = findScreen("WorldMap")->root()->find("map");
  Node& painting = *window->children().front();
  // Near the storekeeper, who stands at (26, 34) of 64 cells.
  const Vec2 at = painting.screenPoint({27.5f / 64 * painting.size().width, (1 - 35.5f / 64) * painting.size().height});
  // The halves aim at the middle of cell (27, 35), one step from the storekeeper. Rows count from
  // the top and y from the bottom, so 1 - 35.5 / 64 puts the point at about 0.445 of the height.
  tapAt(at);
  pass(1);
  ASSERT_TRUE(roadAhead());
  EXPECT_EQ(roadAhead()->to.cell, (MapCell{27, 35}));
  // No NPC is the goal, though one stands in the next cell: the tap means the ground.
  EXPECT_EQ(roadAhead()->npcId, 0);
  EXPECT_EQ((*VIP_RightTimes)[VIP_RIGHT::VR_FLYING].nInsTimes, flights);
}

TEST_F(LocalMap, ALargePictureIsDraggedToItsEdge) {
  // The picture has to be in place before the screen is opened, since the screen takes its size
  // from it.
  write("res/UIEditor/Ostrel/MAP/1006.jpg", plainPicture(1600, 1200));
  PushUI(UI_WorldMap());
  pass(0.5f);
  const NodeRef window = findScreen("WorldMap")->root()->find("map");
  const Node& painting = *window->children().front();
  EXPECT_EQ(painting.size(), (Size{1600, 1200}));
  const Vec2 middle = window->screenPoint(window->centre());
  const auto drag = [&](Vec2 way) {
    touchBegan(middle);
    touchMoved(middle + way);
    touchEnded(middle + way);
  };
  const Vec2 before = painting.screenPoint({0, 0});
  drag({100, 50});
  EXPECT_EQ(painting.screenPoint({0, 0}), before + Vec2(100, 50));
  // Five drags ask for 1500 to the right and 1250 upwards, more than the picture can move. It must
  // stop where its lower left corner meets that of the window, without leaving a gap.
  for (int times = 0; times < 5; ++times) drag({300, 250});
  EXPECT_EQ(painting.screenPoint({0, 0}), window->screenPoint({0, 0}));
  EXPECT_FALSE(roadAhead()) << "he has tapped nowhere";

  // This is the middle of cell (20, 50), at 512.5 and 253.125 in the picture. The tap has to find
  // its cell although the picture has been dragged.
  tapAt(painting.screenPoint({20.5f / 64 * 1600, (1 - 50.5f / 64) * 1200}));
  ASSERT_TRUE(roadAhead());
  EXPECT_EQ(roadAhead()->to.cell, (MapCell{20, 50}));
  pass(1);
  EXPECT_NE(painting.screenPoint({0, 0}), window->screenPoint({0, 0})) << "the map follows him";
}

TEST_F(LocalMap, WhoStandsBesideAnNpcNeedsNoFlightToHearHim) {
  // The storekeeper stands at (26, 34), so the hero is already next to him.
  player->takenTo(1006, {27, 35});
  pass(0.5f);
  PushUI(UI_WorldMap());
  pass(0.1f);
  const int flights = (*VIP_RightTimes)[VIP_RIGHT::VR_FLYING].nInsTimes;
  tap("仓库管事");
  pass(1);
  EXPECT_EQ((*VIP_RightTimes)[VIP_RIGHT::VR_FLYING].nInsTimes, flights);
  EXPECT_TRUE(isOpen("TownsmanTalk"));
}

TEST_F(LocalMap, TheHerosArrowIsStillThereWhenItHasBlinkedTwice) {
  PushUI(UI_WorldMap());
  pass(0.1f);
  // The arrow is found as the last child of the painting, so a node added after it would break
  // this test.
  const Node& arrow = *findScreen("WorldMap")->root()->find("map")->children().front()->children().back();
  tap("我的位置");
  // The second blink starts 0.45 seconds after the first one, while that may have the arrow
  // hidden. Whatever state it starts from, it must end with a visible arrow.
  pass(0.45f);
  tap("我的位置");
  pass(3);
  EXPECT_TRUE(arrow.visible());
}

TEST_F(LocalMap, ATapOnAGatesNameLeadsThrough) {
  PushUI(UI_WorldMap());
  pass(0.1f);
  const Gate gate = getAllGateByMapid(Map_GetNowMapData().MapID).front();
  const std::string name = mydb_mapinfo_tbl[gate.DstMapID]["MapName"];
  for (const Label* label : names())
    if (label->text().starts_with(name)) {
      const Rect there = room(*label);
      // The tap hits the left end of the name, not its centre, so the whole text has to work as a
      // button for the gate.
      tapAt(Vec2{there.x + 3, there.y + there.height / 2});
      pass(0.3f);
      ASSERT_TRUE(roadAhead());
      EXPECT_EQ(roadAhead()->to.cell, (MapCell{gate.SPointX, gate.SPointY}));
      return;
    }
  // Reached only if no label begins with the name, because the loop returns after its first match.
  ADD_FAILURE() << name << " isn't on the map";
}

}  // namespace
