#include "base/map.h"
#include "base/tables.h"
#include "client.h"
#include "screens/maps.h"
#include "screens/sieges.h"
#include "state/daily_times.h"
#include "state/items.h"
#include "state/travel.h"

namespace {

constexpr int worldButton = 5, oldTown = 18752, mainCity = 238, yes = 37140;

struct Maps : Client {
  Maps() { enterPracticeWorld(); }
};

TEST_F(Maps, ARegionOfTheWorldIsATapAway) {
  PushUI(UI_WorldMap());
  tap(worldButton);
  EXPECT_FALSE(isOpen("WorldMap"));
  tap(mainCity);
  EXPECT_TRUE(reads("您目前已经身处该地图区域了"));
  *IN_NIGHTSIEGE = true;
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

TEST_F(Maps, NewYearHasItsFireworksInTheOldTown) {
  constexpr int icon = 23458, loudest = 804542;
  EXPECT_FALSE(shows(icon));
  travelToMap(1009);
  pass(1);
  tap(icon);
  const int left = PackageInfo.getBagItemNumNotInBaiTan(loudest);
  for (int taps = 0; taps <= left; ++taps) {
    tap("燃放");  // of the last one
    pass(0.3f);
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
  pass(1.5f);
  EXPECT_EQ(Map_GetNowMapData().MapName, "主城");
  EXPECT_TRUE(reads("自动寻路中"));
}

}  // namespace
