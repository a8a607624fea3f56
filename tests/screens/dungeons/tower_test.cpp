// The tower and the forbidden area of bosses.
#include "adventure.h"
#include "base/per_login.h"
#include "base/requests.h"
#include "base/text.h"
#include "player.h"
#include "proto/dungeons.pb.h"
#include "proto/logic.pb.h"
#include "proto/login.pb.h"
#include "screens/dialogs.h"
#include "screens/dungeons.h"
#include "state/daily_dungeons.h"
#include "state/dungeons.h"
#include "state/fighting.h"
#include "state/floor_instances.h"
#include "state/session.h"
#include "test_server.h"
#include "world/map.h"
#include "world/roles.h"
#include "world/world.h"

namespace {

// Climbs the tower and the forbidden area and checks what the panels say, how the next floor is
// reached and what a new climb costs. Both draw on the shared FBClassData, where nNowFloors is the
// number of floors cleared, so the floor being fought is one higher. Tests write it directly or
// let the server change it, and the result of a floor may be told before the progress that belongs
// to it.
class TowerClimb : public Adventure {
 protected:
  // A reference into the shared progress, so a test that assigns to it changes what the panels
  // read.
  static FloorProgress& tower() { return (*FBClassData)[IST_SKY]; }
};

TEST_F(TowerClimb, AFloorIsFoughtForAndTheNextFollowsByItself) {
  PushUI(UI_InhibitDemonTower());
  const int cleared = tower().nNowFloors;
  // With 4 floors cleared he stands before the fifth; after the victory the panel inside must show
  // 6, which is cleared + 2.
  EXPECT_TRUE(reads("第" + std::to_string(cleared + 1) + "层"));
  tap(Tag("challenge"));
  pass(2.5f);
  ASSERT_TRUE(isOpen("FBClass_Inside"));
  EXPECT_TRUE(reads("副本倒计时:04:5"));
  setAutoFight(true);
  ASSERT_TRUE(soon(120, [] { return isOpen("FBClass_Success"); }));
  EXPECT_EQ(tower().nNowFloors, cleared + 1);
  EXPECT_TRUE(reads("10秒后进入下一层"));
  ASSERT_TRUE(soon(11, [] { return !isOpen("FBClass_Success"); }));
  pass(1);
  EXPECT_TRUE(isOpen("FBClass_Inside"));
  EXPECT_TRUE(reads(std::to_string(cleared + 2)));
}

TEST_F(TowerClimb, TheFloorIsTheOneThatTheServerNames) {
  send_msg_20_3(IST_SKY);
  pass(1);
  dungeons::InFloor told;
  told.set_kind(IST_SKY);
  told.set_floor(40);
  player->reply(told);
  pass(0.1f);
  EXPECT_EQ(text("number"), "40");
}

TEST_F(TestServer, WhoComesBackToAFloorReadsItsNumberThoughHisProgressIsToldLast) {
  login::LoginResult welcome;
  welcome.set_errorcode(0);
  welcome.mutable_character()->set_szname("Lei");
  tell(welcome);
  pass(6);
  dungeons::InFloor floor;
  // The message carries no floor number here, so the panel must reckon it from the progress told
  // afterwards: 41 cleared makes 42.
  floor.set_kind(IST_SKY);
  tell(floor);
  dungeons::FloorProgress progress;
  progress.set_kind(IST_SKY);
  progress.set_nnowfloors(41);
  tell(progress);
  logic::HeroRecord hero;
  hero.set_id(5);
  hero.set_nnowhp(100);
  hero.set_dwmaxhp(100);
  tell(hero);
  constexpr int towerMap = 2006;
  logic::EnterMap map;
  map.set_mapid(towerMap);
  tell(map);
  pass(1);
  EXPECT_EQ(text("number"), "42");
}

TEST_F(TowerClimb, ANewClimbIsFreeOnlyWhileTheMonthCardLasts) {
  PlayerPool.getHero()->monthcardleftdays = 1;
  PushUI(UI_InhibitDemonTower());
  tap(Tag("reset"));
  EXPECT_TRUE(reads("是否重置镇妖塔?"));
  // The question is already open and nothing is announced, so it has to look at the month card
  // again by itself.
  PlayerPool.getHero()->monthcardleftdays = 0;  // the month card ends at midnight
  pass(0.1f);
  EXPECT_TRUE(reads("元宝重置镇妖塔？"));
}

TEST_F(TowerClimb, TheLastFloorLeadsOutHoweverLongTheTableIs) {
  send_msg_20_3(IST_SKY);
  pass(1);
  ASSERT_TRUE(isOpen("FBClass_Inside"));
  setAutoFight(false);  // otherwise, the hero would clear the floor again
  // Makes the floor just cleared the last one, whatever the table holds, so the result leads out
  // instead of on.
  tower().nTotalFloors = tower().nNowFloors;
  floorEnds(IST_SKY, true, 0);
  EXPECT_TRUE(reads("秒后关闭面板"));
  ASSERT_TRUE(soon(11, [] { return !isOpen("FBClass_Success"); }));
  pass(1);
  EXPECT_FALSE(isOpen("FBClass_Inside"));
}

TEST_F(TowerClimb, TheRewardIsThatOfTheFloorHoweverLateItIsToldAsCleared) {
  // The victory is told while the progress still says 0 of 1, which reads as if a floor were left.
  // Once it says 1, the panel must correct its words, and the reward must be that of floor 1.
  tower() = {.nNowFloors = 0, .nTotalFloors = 1};
  floorEnds(IST_SKY, true, 0);
  EXPECT_TRUE(reads("秒后进入下一层"));
  tower().nNowFloors = 1;
  floorsChanged();
  EXPECT_TRUE(reads("秒后关闭面板"));
  EXPECT_TRUE(reads(returnNumerStr(static_cast<double>(floorRewards(1, PlayerPool.getHero()->job)[0].count)),
                    *findScreen("FBClass_Success")->root()));
}

TEST_F(TowerClimb, WhatNobodyHasToldOfHasNotBegun) {
  // Here 0 of 0 floors are cleared. The numbers are equal, as after the last floor, but must not
  // be taken for a finished tower.
  tower() = {};
  PushUI(UI_InhibitDemonTower());
  EXPECT_FALSE(shows("all cleared"));
  EXPECT_TRUE(shown("challenge")->touchable());
}

TEST_F(TowerClimb, AHeroWhoGrowsMeanwhileIsLetIn) {
  int& level = PlayerPool.getHero()->dwLevel;
  const int grown = std::exchange(level, 1);
  PushUI(UI_InhibitDemonTower());
  EXPECT_FALSE(shown("challenge")->touchable());
  level = grown;
  heroChanged();
  EXPECT_TRUE(shown("challenge")->touchable());
}

TEST_F(TowerClimb, ARefusedSweepCanBeTriedAgain) {
  tower() = {.nNowFloors = 5, .nTotalFloors = 120, .nTopFloor = 30};
  PushUI(UI_InhibitDemonTower());
  tap(Tag("sweep"));
  findScreen("InhibitDemonTower")->update();
  EXPECT_FALSE(shown("sweep")->touchable());
  endRequests();
  EXPECT_TRUE(shown("sweep")->touchable());
  EXPECT_EQ(text("sweep text"), "扫荡");
}

TEST_F(TowerClimb, SweepsUpToTheBestClimbWhetherTheScreenIsOpenOrNot) {
  tower() = {.nNowFloors = 5, .nTotalFloors = 120, .nTopFloor = 30};
  towerSwept(0);
  EXPECT_EQ(tower().nNowFloors, 5) << "only the server's answer counts";
  PushUI(UI_InhibitDemonTower());
  findScreen("InhibitDemonTower")->update();
  EXPECT_TRUE(reads("第6层"));
  SendMsg_7_42(IST_SKY);
  pass(0.5f);
  EXPECT_EQ(tower().nNowFloors, 5) << "the practice world's hero is not far enough";
}

TEST_F(TowerClimb, TheClimbBeginsAnewForIngots) {
  PushUI(UI_InhibitDemonTower());
  const std::int64_t ingots = PlayerPool.getHero()->dwZhuGold;
  tap(Tag("reset"));
  EXPECT_TRUE(reads("50元宝"));
  tap(Tag("yes"));
  pass(0.5f);
  EXPECT_EQ(tower().nNowFloors, 0);
  EXPECT_EQ(PlayerPool.getHero()->dwZhuGold, ingots - 50);
  // The login ends and the map is cleared, so the price of 100 has to come from what the server
  // remembers of the first reset.
  leaveGame();
  endLogin();
  MapCls();
  enterPracticeWorld();
  PushUI(UI_InhibitDemonTower());
  tap(Tag("reset"));
  EXPECT_TRUE(reads("100元宝")) << "the second one costs more, also after a pause";
}

// The way to the next floor leads through a gate, and costs something.
class ForbiddenArea : public Adventure {
 protected:
  static constexpr int hall = 1242, ok = 37140;
  static int here() { return Map_GetNowMapData().MapID; }
  void fight() {
    // Built before the fight: with 3 floors cleared he fights the fourth and is asked about the
    // fifth. After the victory nNowFloors has grown, and the same sum would name the sixth.
    question = "挑战第" + std::to_string((*FBClassData)[IST_BOSSFORBID].nNowFloors + 2) + "层需要消耗";
    send_msg_20_3(IST_BOSSFORBID);
    ASSERT_TRUE(soon(2, [] { return here() == hall; }));
    setAutoFight(true);
  }
  void winFloor() {
    fight();
    ASSERT_TRUE(soon(90, [this] { return reads(question); }));
  }
  std::string question;
};

TEST_F(ForbiddenArea, TheHeroStaysUntilHeAgreesToTheNextFloor) {
  winFloor();
  const Gate& gate = nowMap().gates[0];
  PlayerPool.getHero()->runByAStar(gate.SPointX, gate.SPointY);
  pass(3);
  EXPECT_EQ(here(), hall);
  EXPECT_TRUE(reads(question));
  const std::size_t monsters = PlayerPool.getAllMonsterInScreen().size();
  tap(ok);
  if (reads("代替打宝令")) tap(ok);
  // The next floor lies in the same hall, so new monsters and not a new map show that he has
  // reached it.
  EXPECT_TRUE(soon(3, [&] { return PlayerPool.getAllMonsterInScreen().size() > monsters; }));
  EXPECT_EQ(here(), hall);
}

TEST_F(ForbiddenArea, WhatHeMayNotTakeHoldsHimNowhere) {
  fight();
  constexpr int thing = 900'000;  // loot that the server doesn't give to the hero
  Role& lies = roleAppears(thing);
  lies.pType = Role::loot;
  // The loot lies in his own cell, the nearest there can be; he must still go on to the gate while
  // it stays there.
  lies.standAt(PlayerPool.getHero()->logicPos);
  EXPECT_TRUE(soon(90, [this] { return reads(question); }));
  EXPECT_TRUE(PlayerPool.getPlayerById(thing));
}

TEST_F(ForbiddenArea, TheQuestionWaitsForAnotherAndGoesWhenHeLeaves) {
  fight();
  // This box is opened first, so the question that comes at the gate has to wait until it is
  // closed instead of taking its place.
  PushUI(UI_CommonTipBox("是否确定离开?"));
  const Gate& gate = nowMap().gates[0];
  ASSERT_TRUE(soon(90, [&] { return PlayerPool.getHero()->logicPos == MapCell{gate.SPointX, gate.SPointY}; }));
  pass(1);
  EXPECT_FALSE(reads(question));
  CloseUI_CommonTipBox();
  pass(1);
  EXPECT_TRUE(reads(question));
  send_msg_7_35();
  ASSERT_TRUE(soon(3, [] { return here() != hall; }));
  EXPECT_FALSE(reads(question));
}

TEST_F(ForbiddenArea, WhoGoesFromThereIntoADungeonComesHomeToTown) {
  fight();
  send_msg_20_101(DTT_SOUL);
  ASSERT_TRUE(soon(2, [] { return here() != hall; }));
  send_msg_7_35();
  pass(1);
  // He entered the dungeon from the hall, yet leaving it must not lead back there.
  EXPECT_EQ(here(), 1006);
}

}  // namespace
