/*
 * Follows a hero from the map of the soul beasts' grounds to one of them, through the question
 * about its price. He is refused with too few ingots, then pays and arrives, and from inside he
 * can choose the same ground again.
 */
#include "client.h"
#include "screens/maps.h"
#include "world/roles.h"

namespace {

TEST_F(Client, SoulBeastsAreHuntedOnTheirOwnGrounds) {
  enterPracticeWorld();
  PushUI(UI_SoulCircle_Map());
  pass(0.5f);
  EXPECT_TRUE(reads("1转5级可进入"));
  const Node* ground = withWords("幽林·外围", stage());
  ASSERT_TRUE(ground);
  tap(*ground->parent()->find("enter"));
  pass(1);
  EXPECT_EQ(Map_GetNowMapData().MapID, 1006) << "nobody pays unasked";
  EXPECT_TRUE(reads("每分钟消耗10元宝"));
  // Nine is one less than the ten that a minute costs. The old sum is kept and put back before the
  // second try.
  const std::int64_t ingots = std::exchange(PlayerPool.getHero()->dwZhuGold, 9);
  tap("确定");
  pass(3);
  EXPECT_EQ(Map_GetNowMapData().MapID, 1006) << "whoever can't pay would be sent home at once";
  EXPECT_TRUE(reads("元宝不足"));
  PlayerPool.getHero()->dwZhuGold = ingots;
  tap("取消");
  tap(*ground->parent()->find("enter"));
  tap("确定");
  pass(3);
  EXPECT_EQ(Map_GetNowMapData().MapID, 1371);
  EXPECT_FALSE(isOpen("SoulCircle_Map"));
  EXPECT_TRUE(reads("青魂狼"));

  PushUI(UI_SoulCircle_Map());
  pass(0.5f);
  tap(*withWords("幽林·外围", G_UILayer())->parent()->find("enter"));
  tap("确定");
  pass(1);
  EXPECT_FALSE(isOpen("SoulCircle_Map")) << "he is taken to the entrance of the same map";
}

}  // namespace
