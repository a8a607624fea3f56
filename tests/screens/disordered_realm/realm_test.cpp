/*
 * Plays the disordered realm in a practice world: the fixture enters it and opens the main page,
 * and the tests tap their way through floors, falls, rewards and ranking. The state in realm says
 * how far he has come, and the screens are compared with it. Some tests let real fights run;
 * others write into realm and call realmChanged, which tries the display alone.
 */
#include "state/disordered_realm.h"

#include "client.h"
#include "engine/http.h"
#include "player.h"
#include "screens/disordered_realm.h"
#include "screens/disordered_realm/realm.h"
#include "state/fighting.h"
#include "world/map.h"
#include "world/roles.h"
#include "world/world.h"

namespace {

constexpr Tag start = "start", again = "again", allCleared = "all cleared", ranks = "ranking", ownRank = "own rank",
              lives = "second condition";

struct Realm : Client {
  Realm() {
    enterPracticeWorld();
    PushUI(UI_PeakFB_Main());
    pass(0.2f);
  }
  void fightOn() {
    // Waits second by second until the floor is won or lost. It gives up after 280, so an endless
    // fight fails the checks that follow instead of hanging the test.
    for (int seconds = 0; seconds < 280 && !isOpen("FBClass_Success") && !isOpen("FB_Failed"); ++seconds) pass(1);
  }
};

TEST_F(Realm, RanksWhoHasComeFarthest) {
  EXPECT_EQ(text(ownRank), "我的排名：4");
  EXPECT_TRUE(reads("秘境排行第1名"));
  EXPECT_TRUE(reads("醉卧长安"));
  tap(ranks);
  EXPECT_TRUE(reads("1:26:24"));
  EXPECT_TRUE(reads("00:59:59") || reads("59:59"));
}

TEST_F(Realm, TheRankingFillsWhenItIsTold) {
  PushUI(UI_PeakFB_Rank({}));
  EXPECT_EQ(text(Tag("line")), "我的排名：") << "nobody knows yet";
  // The ranking is already open and empty, so the news has to reach it there. 812 seconds are 13 *
  // 60 + 32, hence 00:13:32.
  rankingTold({true, readRecords(R"([{"key": 4, "value": "云中鹤", "insval": 6, "usesecs": 812}])"), "4"});
  EXPECT_EQ(text(Tag("line")), "我的排名：4");
  EXPECT_TRUE(reads("00:13:32"));
}

TEST_F(Realm, ANewSeasonHasRankedNobody) {
  answerLocally("GetInfo/AllSecretPlaceRet.php", [](const HttpRequest&) { return "[]"; });
  // The fixture has opened the page with the usual answer, so it must be opened anew to ask again.
  findScreen("PeakFB_Main")->close();
  PushUI(UI_PeakFB_Main());
  pass(0.2f);
  tap(ranks);
  pass(0.1f);
  EXPECT_TRUE(reads("暂无玩家上榜"));
}

TEST_F(Realm, WhoTakesPartIsRewardedOnce) {
  const std::int64_t ingots = PlayerPool.getHero()->dwZhuGold;
  tap("参与奖励");
  pass(0.2f);
  EXPECT_TRUE(reads("领取成功"));
  EXPECT_EQ(PlayerPool.getHero()->dwZhuGold, ingots + 100);
  tap("参与奖励");
  pass(0.2f);
  // The second tap had time for an answer too, and still the sum is the same.
  EXPECT_EQ(PlayerPool.getHero()->dwZhuGold, ingots + 100);
}

TEST_F(Realm, NobodyStandsIdleForLongNorOnTheNextFloor) {
  tap(start);
  pass(1);
  tap(Tag("fights"));
  ASSERT_FALSE(autoFight->on);
  // The tap has switched automatic fighting off. 17 idle seconds are enough for it to come back by
  // itself.
  pass(17);
  EXPECT_TRUE(autoFight->on);
  fightOn();
  tap("前进");
  pass(1);
  ASSERT_TRUE(isOpen("PeakFB_Inside"));
  EXPECT_TRUE(autoFight->on);
}

TEST_F(Realm, FloorsAreClearedOneByOne) {
  // fbFloor is the last floor cleared, so the one he fights is fbFloor + 1. It rises with the
  // victory, before he moves on.
  const int cleared = realm->fbFloor;
  tap(start);
  pass(1);
  ASSERT_TRUE(isOpen("PeakFB_Inside"));
  EXPECT_TRUE(reads(std::to_string(cleared + 1) + "层"));
  EXPECT_EQ(text(lives), "剩余生命：3");
  fightOn();
  ASSERT_TRUE(isOpen("FBClass_Success"));
  EXPECT_EQ(realm->fbFloor, cleared + 1);
  EXPECT_TRUE(reads("秒后进入下一层"));
  tap("前进");
  pass(1);
  EXPECT_TRUE(reads(std::to_string(cleared + 2) + "层"));
  fightOn();
  EXPECT_EQ(realm->fbFloor, cleared + 2);
  tap("离开");
  pass(1);
  EXPECT_FALSE(isOpen("PeakFB_Inside"));
  EXPECT_EQ(Map_GetNowMapData().MapID, 1006);
}

TEST_F(Realm, HeFightsOnUntilHisLastLifeWhileTheClockRuns) {
  tap(start);
  pass(1);
  tap(Tag("fights"));  // he stops, or he would clear the floor meanwhile
  pass(14);
  const auto falls = [] {
    // Takes exactly the hit points he has left, then lets him fall. The wait gives him time to
    // rise again.
    player->restore(-player->hero.nnowhp(), 0);
    player->falls();
    pass(0.5f);
  };
  falls();
  EXPECT_EQ(text(lives), "剩余生命：2");
  EXPECT_TRUE(PlayerPool.getHero()->alive());
  // More than 15 seconds have gone by since the start, and a fall must not put the end off.
  EXPECT_LT(realm->endsAt - runTime(), 290);
  falls();
  EXPECT_FALSE(reads("挑战失败"));
  falls();
  EXPECT_TRUE(reads("挑战失败"));
  EXPECT_EQ(text(lives), "剩余生命：0");
}

TEST_F(Realm, AFloorClearedAgainTellsTheTime) {
  const int cleared = realm->fbFloor;
  tap(again);
  pass(1);
  fightOn();
  EXPECT_EQ(realm->fbFloor, cleared);
  // Only the beginning is compared, since the length of a fight varies; it has to stay under ten
  // minutes.
  EXPECT_TRUE(reads("本次通关时间：00:0"));
  EXPECT_TRUE(reads("秒后关闭面板"));
  EXPECT_FALSE(reads("前进"));
  pass(12);
  EXPECT_EQ(Map_GetNowMapData().MapID, 1006);
}

TEST(RealmTime, IsToldAsAClock) {
  EXPECT_EQ(clearTime(7), "00:00:07");
  EXPECT_EQ(clearTime(3599), "00:59:59");
  EXPECT_EQ(clearTime(3600), "1:00:00");
  // 90,061 is 25 * 3600 + 61: hours run on past a day. Below one hour they are written as 00, from
  // there on without a leading zero.
  EXPECT_EQ(clearTime(90'061), "25:01:01");
}

TEST_F(Realm, EndsAtItsLastFloor) {
  realm->fbFloor = static_cast<int>(mydb_wuxumijing_tbl.size());
  realmChanged();
  EXPECT_TRUE(shows(allCleared));
  EXPECT_FALSE(shown(start)->touchable());
  EXPECT_TRUE(shown(again)->touchable());
}

TEST_F(Realm, TheRewardsTellHisFloorOnceItIsKnown) {
  *realm = {};
  tap(Tag("season rewards"));
  realm->fbFloor = 7;
  // The rewards were opened while nothing was known, so the floor has to arrive through this call.
  realmChanged();
  EXPECT_EQ(text("own floor"), "我的层数：7层");
}

TEST_F(Realm, LivesAreThoseOfTheFloorThatIsFought) {
  const int last = static_cast<int>(mydb_wuxumijing_tbl.size());
  enterMap(2009, {20, 20});
  *realm = {.fbFloor = last - 1, .inside = true, .deaths = 1};
  realmChanged();
  EXPECT_EQ(text(lives), "剩余生命：2");
  // Now fbFloor + 1 has no row in the table, so the lives must come from the last floor: 3 less 1
  // death.
  realm->fbFloor = last;
  realmChanged();
  EXPECT_EQ(text(lives), "剩余生命：2") << "there is no floor behind the last one";
}

}  // namespace
