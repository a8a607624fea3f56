#include "base/fighting.h"
#include "client.h"
#include "screens/guide.h"
#include "screens/hud.h"

namespace {

constexpr Tag fights = "fights", bag = "bag";
constexpr int throughFight = 1, throughMissions = 2, dailyMissions = 35792;

struct GuideTest : Client {
  GuideTest() { enterPracticeWorld(); }
};

TEST_F(GuideTest, AMaskLeavesNothingButTheWidgetItPointsAt) {
  PlayGuide(throughFight, true);
  pass(0.5f);
  EXPECT_TRUE(reads("点击挂机，自动战斗"));
  tap(bag);
  pass(0.5f);
  EXPECT_FALSE(isOpen("BagAll"));
  EXPECT_TRUE(isOpen("Guide"));
  tap(fights);
  pass(0.5f);
  EXPECT_FALSE(isOpen("Guide"));
  EXPECT_TRUE(reads("自动战斗中"));
}

TEST_F(GuideTest, StepsFollowThePlayerFromScreenToScreen) {
  PlayGuide(throughMissions, false);
  pass(0.5f);
  tap(dailyMissions);
  pass(1);
  EXPECT_TRUE(isOpen("DailyMission"));
  EXPECT_TRUE(reads("完成任务，在此领取奖励"));
  findScreen("DailyMission")->close();
  pass(4);
  EXPECT_FALSE(isOpen("Guide")) << "the player has gone elsewhere";
}

TEST_F(GuideTest, TheHandFindsAnIconWhoseRowsWaitOrAreFolded) {
  constexpr Tag modeButton = "switch", globe = "globe";
  tap(modeButton);
  pass(1);
  tap(globe);
  pass(1);
  PlayGuide(throughMissions, false);
  pass(1.5f);
  EXPECT_TRUE(reads("每日任务能带来大量经验"));
  tap(dailyMissions);
  pass(0.5f);
  EXPECT_TRUE(isOpen("DailyMission"));
}

TEST_F(GuideTest, WhoFightsAlreadyIsntToldToBegin) {
  PlayGuide(throughFight, true);
  pass(0.5f);
  setAutoFight(true);  // as he does where a quest has led him
  pass(0.1f);
  EXPECT_FALSE(isOpen("Guide"));
  PlayGuide(throughFight, true);
  pass(0.1f);
  EXPECT_FALSE(isOpen("Guide"));
}

TEST_F(Client, WhoFightsAlreadyIsShownWhatComesNext) {
  writeTable("yindao", "编号,引导编号,界面,控件,文字\n101,1,BottomBar,33829,先战斗\n102,1,TopBar,35792,再领任务\n");
  enterPracticeWorld();
  setAutoFight(true);
  PlayGuide(throughFight, true);
  pass(0.5f);
  EXPECT_TRUE(reads("再领任务"));
  tap(dailyMissions);
  pass(0.5f);
  EXPECT_TRUE(isOpen("DailyMission"));
  EXPECT_FALSE(isOpen("Guide"));
}

TEST_F(GuideTest, WithoutAMaskTheHandCanBeIgnored) {
  PlayGuide(throughFight, false);
  pass(0.5f);
  tap(bag);
  pass(0.5f);
  EXPECT_FALSE(isOpen("Guide"));
  EXPECT_TRUE(isOpen("BagAll"));
}

}  // namespace
