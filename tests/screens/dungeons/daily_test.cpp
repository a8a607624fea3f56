// Elite stages and daily dungeons.
#include "adventure.h"
#include "base/server_clock.h"
#include "base/text.h"
#include "player.h"
#include "practice/belongings.h"
#include "practice/game_server.h"
#include "proto/dungeons.pb.h"
#include "screens/dungeons.h"
#include "screens/items.h"
#include "screens/start.h"
#include "state/daily_dungeons.h"
#include "state/daily_times.h"
#include "state/dungeons.h"
#include "state/fighting.h"
#include "state/items.h"
#include "world/roles.h"

namespace {

// Plays daily dungeons and elite stages against the practice server and checks what the panels and
// the bag then show. A run begins with send_msg_20_101 and ends with send_msg_7_35, and time has
// to pass after either before the outcome can be checked. What a run has earned but not yet paid
// stands in the shared dailyRun->prizeungot; after he has left, NeiGongReward offers it and its
// claim buttons pay it out. Some tests skip the fight and hand replies or rewards to the client
// directly.
class Daily : public Adventure {
 protected:
  // Enters the dungeon and fights until something has been earned that isn't paid yet. The hero is
  // still inside afterwards and fights on by himself, so prizeungot can grow with any pass that
  // follows. A failed assertion returns from this helper only, not from the test.
  void earnIn(int dungeon) {
    send_msg_20_101(dungeon);
    pass(1);
    setAutoFight(true);
    ASSERT_TRUE(soon(60, [] { return dailyRun->prizeungot > 0; }));
  }
};

TEST_F(Daily, RunsCountWhatTheyGainAndPayItOutInOneOfThreeWays) {
  send_msg_20_101(DTT_SOUL);
  pass(1);
  ASSERT_TRUE(isOpen("DayFBTips"));
  EXPECT_TRUE(reads("1/20"));
  setAutoFight(true);
  ASSERT_TRUE(soon(60, [] { return dailyRun->prizeungot > 0; }));
  const std::int64_t gained = dailyRun->prizeungot;

  send_msg_7_35();
  pass(1);
  EXPECT_FALSE(isOpen("DayFBTips"));
  ASSERT_TRUE(isOpen("NeiGongReward"));
  const auto held = [] { return PackageInfo.getBagItemNumNotInBaiTan(809001); };
  const std::int64_t before = held(), ingots = PlayerPool.getHero()->dwZhuGold;
  // The third way pays three times the amount and costs ingots: with 4000 gained, the bag must
  // hold 12000 more.
  tap(Tag("claim2"));
  pass(0.5f);
  EXPECT_EQ(held(), before + 3 * gained);
  EXPECT_LT(PlayerPool.getHero()->dwZhuGold, ingots);
  EXPECT_FALSE(isOpen("NeiGongReward"));

  send_msg_20_101(DTT_SOUL);
  pass(1);
  EXPECT_GT(dailyRun->nowwave, 0) << "he goes on from where he has left, as he was told";
}

TEST_F(Daily, ASweepEndsARunThatHeHasLeftAndTheNextOneBeginsAnew) {
  earnIn(DTT_EXP);
  send_msg_7_35();
  pass(1);
  tap(Tag("claim0"));
  pass(0.5f);
  // With true as its second argument the message sweeps instead of leading him in. Without the
  // sweep, the next entry would go on from the waves already fought.
  send_msg_20_101(DTT_EXP, true);
  pass(0.5f);
  send_msg_20_101(DTT_EXP);
  pass(1);
  ASSERT_TRUE(isOpen("DayFBTips"));
  EXPECT_EQ(dailyRun->nowwave, 0);
}

TEST_F(Daily, WhatARunHasEarnedWaitsBehindTheNextFight) {
  earnIn(DTT_SOUL);
  // The stage lies on the map of the dungeon, so a change of map can't be what closes the
  // dungeon's panel.
  constexpr int onTheSameMap = 1011;
  SendMsg_2_91(onTheSameMap);
  pass(1);
  CloseUI_CGCamera();  // the flight of the camera delays the map
  EXPECT_TRUE(isOpen("FBInside"));
  EXPECT_FALSE(isOpen("DayFBTips") || isOpen("NeiGongReward"));
  send_msg_7_35();
  pass(1);
  ASSERT_TRUE(isOpen("NeiGongReward"));
  tap(Tag("claim0"));
  pass(0.5f);
  EXPECT_FALSE(isOpen("NeiGongReward"));
}

TEST_F(Daily, WhoGoesStraightIntoTheNextDungeonKeepsWhatTheLastOneHasEarned) {
  const auto held = [] { return PackageInfo.getBagItemNumNotInBaiTan(809001); };
  const std::int64_t before = held();
  std::int64_t earned = 0;
  for (const DayInsType dungeon : {DTT_SOUL, DTT_COMPANY}) {
    earnIn(dungeon);
    // Only the first run's amount is noted, and before the loop goes on, because dailyRun then
    // tells of the second dungeon.
    if (dungeon == DTT_SOUL) earned = dailyRun->prizeungot;
  }
  send_msg_7_35();
  pass(1);
  // The first reward has gone into the bag once, without a tap and without a multiple, while the
  // second still waits for his choice.
  EXPECT_EQ(held(), before + earned);
  EXPECT_TRUE(isOpen("NeiGongReward")) << "that of the second one";
}

TEST_F(Daily, WhoLogsOutOfARunIsPaidWhenHeComesAgainAndGoesOnFromThere) {
  earnIn(DTT_SOUL);
  g_LogOutGame();
  pass(1);
  enterPracticeWorld();
  pass(2);
  ASSERT_TRUE(isOpen("NeiGongReward"));
  const auto held = [] { return PackageInfo.getBagItemNumNotInBaiTan(809001); };
  const std::int64_t before = held();
  tap(Tag("claim0"));
  pass(0.5f);
  EXPECT_GT(held(), before);

  send_msg_20_101(DTT_SOUL);
  pass(1);
  // Waves and pay are kept apart: the wave reached survives the login, while the unpaid amount
  // starts again from 0 once it is claimed.
  EXPECT_GT(dailyRun->nowwave, 0);
  EXPECT_EQ(dailyRun->prizeungot, 0) << "he has been paid for those";
}

TEST_F(Daily, WhoLogsOutOfARunIsPaidTheNextDayTooAndBeginsAnew) {
  earnIn(DTT_SOUL);
  g_LogOutGame();
  pass(1);
  useTestClock(1'800'000'000 + 24 * 60 * 60);
  enterPracticeWorld();
  pass(2);
  EXPECT_TRUE(isOpen("NeiGongReward"));
  send_msg_20_101(DTT_SOUL);
  pass(1);
  EXPECT_EQ(dailyRun->nowwave, 0);
}

TEST_F(Daily, WhoFightsPastMidnightTakesNothingFromTheNewDay) {
  earnIn(DTT_SOUL);
  // The day is added to the server's present time in the middle of the run; the wait that follows
  // makes sure that something is still earned after midnight.
  useTestClock(static_cast<double>(server.time()) + 24 * 60 * 60);
  const std::int64_t before = dailyRun->prizeungot;
  ASSERT_TRUE(soon(60, [&] { return dailyRun->prizeungot > before; }));
  send_msg_7_35();
  pass(1);
  send_msg_20_101(DTT_SOUL);
  pass(1);
  EXPECT_EQ(dailyRun->nowwave, 0);
}

TEST_F(Daily, WhoLeavesBeforeTheLastWaveIsPaidForEachWaveOfGoldOnceAndNothingForWings) {
  // wavesPaid is the sum over both runs. For gold, he leaves twice after 6 kills and gets 4 in
  // all, not 4 for each run; for wings, 8 kills bring 0.
  const struct {
    int dungeon, prize, leavesAfter, wavesPaid;
  } cases[] = {{DTT_WING, 809002, 8, 0}, {DTT_GOLD, 809802, 6, 4}};
  for (const auto& [dungeon, prize, leavesAfter, wavesPaid] : cases) {
    const std::int64_t before = PackageInfo.getBagItemNumNotInBaiTan(prize);
    for (int run = 0; run < 2; ++run) {
      send_msg_20_101(dungeon);
      pass(2);
      setAutoFight(true);
      soon(60, [leavesAfter = leavesAfter] { return dailyRun->killed >= leavesAfter; });
      send_msg_7_35();
      pass(2);
      if (isOpen("NeiGongReward")) tap(Tag("claim0"));
      pass(0.5f);
    }
    EXPECT_EQ(PackageInfo.getBagItemNumNotInBaiTan(prize), before + wavesPaid) << dungeon;
  }
}

TEST_F(Daily, WhoLogsOutOfARunStillEarnsTheWholeRewardOfTheDay) {
  const struct {
    int dungeon, prize, logsOutAfter, reward;
  } cases[] = {{DTT_WING, 809002, 8, 14}, {DTT_GOLD, 809802, 6, 15}};
  for (const auto& [dungeon, prize, logsOutAfter, reward] : cases) {
    const std::int64_t before = PackageInfo.getBagItemNumNotInBaiTan(prize);
    // The first round logs out after 8 or 6 kills, the second is meant to last until victory.
    // Together they must bring the whole reward, 14 or 15.
    for (const int enough : {logsOutAfter, 1000}) {
      send_msg_20_101(dungeon);
      pass(2);
      setAutoFight(true);
      ASSERT_TRUE(soon(110, [enough] { return dailyRun->killed >= enough || dailyRun->won; }));
      if (dailyRun->won) {
        send_msg_7_35();
      } else {
        g_LogOutGame();
        pass(1);
        enterPracticeWorld();
      }
      pass(2);
      if (isOpen("NeiGongReward")) tap(Tag("claim0"));
      pass(0.5f);
    }
    EXPECT_EQ(PackageInfo.getBagItemNumNotInBaiTan(prize), before + reward) << dungeon;
  }
}

TEST_F(Daily, TheGoldDungeonCountsThoseOfEachClassWhoStandThere) {
  earnIn(DTT_GOLD);
  for (int killed = dailyRun->killed; killed < 8; killed = dailyRun->killed) {
    ASSERT_TRUE(soon(60, [&] { return dailyRun->killed > killed; }));
    std::vector<int> there;
    for (const auto& monster : PlayerPool.getAllMonsterInScreen())
      if (monster->alive()) there.push_back(monster->crettypeid);
    // The order doesn't matter but the number of equals does: two of one type and one of another
    // need exactly three entries. Moments with nobody alive are skipped.
    if (!there.empty()) EXPECT_THAT(dailyRun->monsters, testing::UnorderedElementsAreArray(there));
  }
}

TEST_F(Daily, WhatARunHasEarnedWaitsWhileHeIsAtAMatchOnAnotherServer) {
  earnIn(DTT_SOUL);
  g_SkipServer(matchHost, 7000);
  pass(5);
  ASSERT_TRUE(PlayerPool.getHero());
  EXPECT_FALSE(isOpen("NeiGongReward"));
  g_SkipServer(practiceHost, 7000);
  pass(5);
  EXPECT_TRUE(isOpen("NeiGongReward"));
}

TEST_F(Daily, RunsMayHaveAnyNumberOfWaves) {
  send_msg_20_101(DTT_SOUL);
  pass(1);
  dungeons::DailyRun run;
  run.set_dailykind(DTT_SOUL);
  run.set_prizetype(809001);
  run.set_maxwave(30);
  // The panel counts from 1 and stops at the last wave: 24 reads as 25/30, while 30 would be 31
  // and stays 30/30.
  for (const auto& [wave, words] : {std::pair(24, "25/30"), {30, "30/30"}}) {
    run.set_nowwave(wave);
    player->reply(run);
    pass(0.1f);
    EXPECT_TRUE(reads(words)) << words;
  }
}

TEST_F(Daily, AWaveGivesWhatItPromises) {
  send_msg_20_101(DTT_EXP);
  pass(1);
  // The promise is read before the fight, and the wait ends with the first amount earned. If that
  // is 2000, the panel must have promised 1000.
  const std::string promised = text("reward");
  setAutoFight(true);
  ASSERT_TRUE(soon(60, [] { return dailyRun->prizeungot > 0; }));
  EXPECT_EQ(promised, returnNumerStr(static_cast<double>(dailyRun->prizeungot) / 2)) << "an activity doubles it";
}

TEST_F(Daily, TheGradeOfARunIsThatOfItsReward) {
  constexpr int eightWaves = 8;
  send_msg_20_101(DTT_GOLD);
  pass(1);
  dungeons::DailyRun run;
  run.set_dailykind(DTT_GOLD);
  run.set_prizetype(809802);
  run.set_nowwave(8);
  run.set_maxwave(15);
  run.set_prizeungot(eightWaves);
  player->reply(run);
  pass(0.1f);
  EXPECT_TRUE(reads("当前评分：A"));
  dailyRewardWaits({.instype = DTT_GOLD, .valuetype = 809802, .value = eightWaves});
  EXPECT_THAT(dynamic_cast<Image&>(*shown("grade picture")).path(), testing::EndsWith("zimua.png"));
}

TEST_F(Daily, AVictoryIsCelebratedOnceHoweverOftenItIsTold) {
  dungeons::DailyRun run;
  run.set_dailykind(DTT_GEM);
  for (const bool again : {false, true}) {
    run.set_won(true);
    player->reply(run);
    pass(0.1f);
    EXPECT_EQ(isOpen("DayFBWin"), !again);
    findScreen("DayFBWin")->close();
  }
  // A reply without victory marks a new run. No time passes before the next one, so the change
  // must be noticed even when both come together.
  run.set_won(false);
  player->reply(run);
  run.set_won(true);
  player->reply(run);
  pass(0.1f);
  EXPECT_TRUE(isOpen("DayFBWin")) << "that was the next run";
  run.set_prizetype(701018);
  run.set_prizeungot(777);  // the reward is sent after the victory
  player->reply(run);
  pass(0.1f);
  EXPECT_TRUE(reads("777", *findScreen("DayFBWin")->root()));
}

TEST_F(Daily, ALongNameFitsBeneathItsPrize) {
  constexpr int luckyCharm = 804692;
  *dailyRun = {.dailyKind = DTT_GEM, .prizetype = luckyCharm, .prizeungot = 3, .won = true};
  dailyRunWon();
  EXPECT_EQ(text("name0"), "高级铸造幸运...");
}

TEST_F(Daily, RewardsSayWhatEachWayCosts) {
  struct Case {
    const char* what;
    DailyReward reward;
    std::vector<const char*> reads;
  };
  const DailyReward plain{.instype = DTT_SOUL, .valuetype = 809001, .value = 4000, .yb = 200, .gold = 20'000};
  DailyReward cheaper = plain, discounted = plain;
  // 1000 adds a tenth to the amounts and takes a tenth off the prices: 4000 becomes 4400 and 200
  // becomes 180. A discount of 8 then leaves eight tenths of that, 144.
  cheaper.percentoff = discounted.percentoff = 1000;
  discounted.discount = 8;
  DailyReward large = cheaper;
  // This doesn't fit into 32 bits; less a tenth, it must still come out as 9000000000 ingots.
  large.yb = large.gold = 10'000'000'000;
  const Case cases[] = {{"plain", plain, {"4000", "8000", "1万", "花费200元宝", "花费2万金币"}},
                        {"a rate", cheaper, {"4400", "8800", "1万", "花费180元宝", "花费1.8万金币"}},
                        {"a discount", discounted, {"限时活动价144元宝"}},
                        {"large prices", large, {"花费9000000000元宝", "花费90亿金币"}}};
  for (const Case& one : cases) {
    SCOPED_TRACE(one.what);
    dailyRewardWaits(one.reward);
    for (const char* words : one.reads) EXPECT_TRUE(reads(words)) << words;
    findScreen("NeiGongReward")->close();
  }
  PlayerPool.getHero()->monthcardleftdays = 12;
  dailyRewardWaits(plain);
  EXPECT_TRUE(reads("月卡特权免费"));
}

TEST_F(Daily, EliteChallengesAreCountedAndMoreCanBeBought) {
  PushUI(UI_EliteFB(1));
  // Left are the challenges of the day plus those bought, less those used: with 5 a day, 1 bought
  // and 1 used, 5 again.
  const auto left = [] {
    const auto& times = *VIP_RightTimes;
    return times.at(VIP_RIGHT::VR_HERO_TIME).nMaxTimes + times.at(VIP_RIGHT::VR_HERO_BUYTIME).nInsTimes -
           times.at(VIP_RIGHT::VR_HERO_TIME).nInsTimes;
  };
  const int most = left();
  EXPECT_TRUE(reads("今日次数" + std::to_string(most) + "/" + std::to_string(most)));
  tap(Tag("buy"));
  tap(Tag("yes"));
  EXPECT_TRUE(reads("当前次数已达上限不能购买"));

  tap(Tag("challenge"));
  SendMsg_2_91(Instances::getOnlyIndex(1, eliteLine, 1, 1));
  pass(1);
  EXPECT_EQ(left(), most - 1);
  send_msg_7_35();
  pass(1);
  findScreen("EliteFB")->close();
  PushUI(UI_EliteFB(1));
  // With one challenge used, a purchase is let through for 50 ingots and brings the number back to
  // where it began. Before that use it was refused.
  const std::int64_t ingots = PlayerPool.getHero()->dwZhuGold;
  tap(Tag("buy"));
  tap(Tag("yes"));
  pass(0.5f);
  EXPECT_EQ(left(), most);
  EXPECT_EQ(PlayerPool.getHero()->dwZhuGold, ingots - 50);

  constexpr int highest = 10;
  alter(*player, [](PracticeCharacter& character) { character.vip = highest; });
  pass(1.2f);
  EXPECT_EQ(VIP_RightTimes->at(VIP_RIGHT::VR_HERO_TIME).nMaxTimes, mydb_vipconfig_tbl[highest]["英雄副本次数"]);
}

TEST_F(Daily, AnItemLeadsToTheStagesThatDropIt) {
  PushUI(UI_BagItem_GainAll(801001));
  pass(0.5f);
  ASSERT_TRUE(isOpen("BagItem_GainWay"));
  EXPECT_TRUE(reads("初入竹海"));
  const Vec2 stage = shown(Tag("stage"))->screenPoint(shown(Tag("stage"))->centre());
  // A drag of 60 from this point must scroll and not open the stage; only the tap after it may do
  // so.
  touchBegan(stage);
  touchMoved(stage + Vec2{0, 60});
  touchEnded(stage + Vec2{0, 60});
  EXPECT_FALSE(isOpen("SubFB")) << "he scrolls";
  tap(Tag("stage"));
  EXPECT_TRUE(isOpen("SubFB"));
}

}  // namespace
