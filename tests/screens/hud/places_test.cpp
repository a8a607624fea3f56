#include "base/roles.h"
#include "client.h"
#include "screens/hud.h"
#include "state/items.h"
#include "state/travel.h"

namespace {

constexpr Tag potion = "potion", horn = "horn", bubble = "bubble", mapTip = "map tip";

struct Places : Client {
  Places() { enterPracticeWorld(); }
  static int held(int item) { return PackageInfo.getBagItemNumNotInBaiTan(item); }
};

TEST_F(Places, AQuickPotionIsDrunkOnceInAWhile) {
  constexpr int spring = 702021;
  const int count = held(spring);
  for (int taps = 0; taps < 2; ++taps) tap(potion);
  pass(0.3f);
  EXPECT_EQ(held(spring), count - 1);
  pass(12);
  tap(potion);
  pass(0.3f);
  EXPECT_EQ(held(spring), count - 2);
  pass(12);
  for (const ItemRecord& item : PackageInfo.getBagList())
    if (item.dwBaseID == spring) PackageInfo.useItem(item.i64ItemID);  // as from the bag
  pass(0.3f);
  tap(potion);
  pass(0.3f);
  EXPECT_EQ(held(spring), count - 3) << "he has just drunk";
}

TEST_F(Places, GiveWhatTheirMapAllows) {
  EXPECT_FALSE(shows(horn));
  EXPECT_FALSE(shows(bubble));
  travelToMap(1005);
  pass(2);
  ASSERT_EQ(Map_GetNowMapData().MapID, 1005);
  EXPECT_TRUE(shows(horn));
  EXPECT_TRUE(shows(mapTip));
  const std::int64_t experience = PlayerPool.getHero()->i64NowExp;
  tap(bubble);
  EXPECT_TRUE(reads("当前倍数:2倍"));
  EXPECT_TRUE(reads("当前速率:3400/5s"));
  pass(6);
  EXPECT_EQ(PlayerPool.getHero()->i64NowExp, experience + 3400);
  pass(15);
  EXPECT_FALSE(shows(mapTip));
}

TEST_F(Places, TheGlobeClearsTheScreen) {
  constexpr Tag globe = "globe", bag = "bag", topIcons = "icons", switchButton = "switch";
  constexpr int operations = 62269;
  SortUI3_FunionIcon(operations, true);
  ASSERT_TRUE(shows(operations));
  const NodeRef button = shown(bag);
  const float up = button->screenPoint({0, 0}).y;
  tap(globe);
  pass(1);
  EXPECT_LT(button->screenPoint({0, 0}).y, up - 100);
  EXPECT_FALSE(shows(topIcons));
  EXPECT_FALSE(shows(operations));
  EXPECT_EQ(shown(switchButton)->opacity(), 0);
  tap(globe);
  pass(1);
  EXPECT_NEAR(button->screenPoint({0, 0}).y, up, 1);
  EXPECT_TRUE(shows(topIcons));
  EXPECT_EQ(shown(switchButton)->opacity(), 255);
}

}  // namespace
