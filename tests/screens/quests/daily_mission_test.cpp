/*
 * Checks the daily tasks from the hud icon to the reward boxes, with a practice server behind the
 * client. A test makes progress by playing or by sending a whole DailyMissions message through
 * tell, lets time pass, and then reads texts, dot and icon as the player would see them. Claimed
 * tasks and claimed boxes come as two bit sets and progress as a count for each task, so the same
 * message can stage a finished day, a new one or a half-claimed one.
 */
#include "base/hud_icons.h"
#include "state/daily_missions.h"

#include "client.h"
#include "player.h"
#include "practice/belongings.h"
#include "proto/quests.pb.h"
#include "screens/quests.h"
#include "screens/quests/daily_shortcuts.h"
#include "state/contests.h"
#include "state/entrances.h"
#include "state/fighting.h"
#include "world/roles.h"

namespace {

constexpr int hudIcon = HudIcon::dailyTasks, hudDot = 18136, hudCount = 41306;
constexpr Tag count = "done", firstBox = "box1", secondBox = "box2", boxCaption = "reward1";
constexpr int title = 1867, claim = 54657, claimBox = 9063;

struct Daily : Client {
  Daily() { enterPracticeWorld(); }
  void open() {
    tap(hudIcon);
    pass(0.1f);
  }
  // Bit id - 1 of tasks marks a claimed task, so 1 << 4 stands for task 5; the bits of boxes do
  // the same for the boxes. With onlyChanged the message adds to what the client knows, and
  // progress that it leaves out is kept.
  void tell(std::uint32_t boxes, std::uint32_t tasks, std::map<int, int> progress, bool onlyChanged = false) {
    quest::DailyMissions all;
    all.set_boxes(boxes);
    all.set_tasks(tasks);
    all.set_onlychanged(onlyChanged);
    for (const auto& [id, times] : progress) {
      auto& task = *all.add_progress();
      task.set_nid(id);
      task.set_ncomnums(times);
    }
    player->reply(all);
    pass(0.1f);
  }
};

TEST_F(Daily, ACompleteTaskPaysOnceAndCountsForTheBoxes) {
  EXPECT_TRUE(shows(hudDot));
  open();
  // Two tasks are already claimed in the practice world and at least one more can be, so a single
  // claim has to bring 3.
  EXPECT_EQ(text(count), "2");
  const std::string first = text(title);
  const std::int64_t experience = PlayerPool.getHero()->i64NowExp;
  tap(claim);
  pass(0.2f);
  EXPECT_EQ(text(count), "3");
  EXPECT_NE(text(title), first);
  EXPECT_GT(PlayerPool.getHero()->i64NowExp, experience);

  const std::int64_t gold = PlayerPool.getHero()->dwGold;
  // The first tap opens the reward screen; the box is paid by the button on it.
  tap(firstBox);
  tap(claimBox);
  pass(0.2f);
  EXPECT_EQ(text(boxCaption), "已领取");
  EXPECT_EQ(PlayerPool.getHero()->dwGold, gold + 150'000);
  for (const int box : {firstBox, secondBox}) {  // a claimed box, and one that can't be reached yet
    tap(box);
    EXPECT_FALSE(shown(claimBox)->touchable());
    findScreen("DailyMission_Reward")->close();
  }
}

TEST_F(Daily, AfterTheLastTaskThePlayerReadsWhenThereAreMore) {
  constexpr const char* more = "1转10级开启更多任务";
  open();
  EXPECT_FALSE(reads(more));
  // With every bit set no task is left for this level, and the page names the level that brings
  // more. At level 90 nothing more is to come, and the text changes.
  tell(0, ~0u, {});
  EXPECT_TRUE(reads(more));
  alter(*player, [](PracticeCharacter& character) { character.level = 90; });
  pass(0.2f);
  EXPECT_TRUE(reads("今日任务已全部完成"));
}

struct ATableOfFewTasks : Client {
  ATableOfFewTasks() {
    // Written before the world is entered. The tests that change a table later call addUpdates
    // after it.
    writeTable("dailyactivity", "编号,活动开启等级|dwLevel\n2,120\n33,90\n");
    enterPracticeWorld();
  }
};
TEST_F(ATableOfFewTasks, PromisesWhatTheHeroWillGetAtALevelAsPlayersReadIt) {
  PushUI(UI_DailyMission());
  EXPECT_TRUE(reads("2转20级开启更多任务")) << text("none");
}

TEST_F(Daily, WhatIsDoneCounts) {
  constexpr int huntTask = 1, arenaTask = 4, streakTask = 2, towerTask = 9;
  ASSERT_EQ(dailyMissions->timesDone(streakTask), 0);
  send_msg_20_32();
  pass(1);
  EXPECT_TRUE(dailyMissions->isComplete(streakTask));
  // Bouts may have been fought already, so the test looks for one more than before.
  const int bouts = dailyMissions->timesDone(arenaTask);
  // The rivals come with the answer to this, and rivals.at(0) below fails without them.
  askForArena();
  pass(0.2f);
  sendMsg_7_53(ArenaInfo->rivals.at(0).nowrank, ArenaInfo->rivals[0].name);
  pass(0.2f);
  EXPECT_EQ(dailyMissions->timesDone(arenaTask), bouts + 1);
  for (int slain = 0; slain < 40; ++slain) player->slays(30001);
  pass(0.1f);
  EXPECT_EQ(dailyMissions->timesDone(huntTask), 30) << "no further than to the goal";
  EXPECT_FALSE(dailyMissions->isComplete(towerTask));
}

TEST_F(Daily, ADoubleTapClaimsOneTask) {
  open();
  // Taken before the first tap, because the second touch must hit the same spot of the screen,
  // whatever lies there by then.
  const Vec2 middle = shown(claim)->screenPoint(shown(claim)->centre());
  tap(claim);
  pass(0.2f);
  touch(middle);
  pass(0.2f);
  EXPECT_EQ(text(count), "3") << "the next one has moved up";
}

TEST_F(Daily, ANewDayFillsTheBoxesUnderHisEyes) {
  constexpr Tag chest = "chest1";
  // Tasks 1 to 12 are claimed, which is enough for the first box: its chest shows the sweep while
  // it waits and is plain once bit 0 of boxes is set. The page stays open throughout, so each
  // message has to redraw it.
  tell(0, 0xfff, {});
  open();
  EXPECT_EQ(shown(chest)->look(), Look::sweep);
  tell(1, 0xfff, {});
  EXPECT_EQ(text(boxCaption), "已领取");
  EXPECT_EQ(shown(chest)->look(), Look::plain);
  tell(0, 0, {});
  EXPECT_NE(text(boxCaption), "已领取");
}

TEST_F(Daily, ALevelBringsItsTasksAtOnce) {
  constexpr Tag rewards = "rewards";
  open();
  const std::string before = text(rewards);
  // The record carries nothing but the new level, and the page isn't opened again.
  logic::HeroRecord grown;
  grown.set_dwlevel(PlayerPool.getHero()->dwLevel + 7);
  player->reply(grown);
  pass(0.1f);
  EXPECT_NE(text(rewards), before);
}

TEST_F(Daily, OnlyWhatTheHeroCanClaimLightsTheDot) {
  constexpr int forHigherLevels = 14;
  // Task 14 is done but beyond the hero's level, so it doesn't light the dot. Task 5 then does,
  // until its bit is set. Level 90 finally lights the dot for task 14, whose progress the partial
  // messages have left alone.
  tell(0, 0, {{forHigherLevels, 1}});
  EXPECT_FALSE(shows(hudDot));
  tell(0, 0, {{5, 1}}, true);
  EXPECT_EQ(text(hudCount), "1");
  tell(0, 1 << 4, {}, true);
  EXPECT_FALSE(shows(hudDot));
  logic::HeroRecord grown;
  grown.set_dwlevel(90);
  player->reply(grown);
  pass(0.1f);
  EXPECT_TRUE(shows(hudDot));
}

TEST_F(Daily, TheIconGoesWhenTheDayIsDone) {
  const std::uint32_t all = 0xffff'ffff;
  // 0b011 leaves the third box unclaimed, and all & ~1u leaves task 1.
  tell(0b011, all, {});
  EXPECT_TRUE(shows(hudIcon)) << "a box is left";
  tell(0b111, all & ~1u, {});
  EXPECT_TRUE(shows(hudIcon)) << "a task is left";
  tell(0b111, all, {});
  EXPECT_FALSE(shows(hudIcon));
  EXPECT_FALSE(reads("[日]每日任务"));
}

TEST_F(Daily, GoLeadsToWhereTheTaskIsDone) {
  constexpr int monsters = 9, eliteMonsters = 10, bronzeChests = 11, tower = 7 * 3;
  PushUI(findScreen("GEM")->openSample());
  PushUI(UI_DailyMission());
  OpenFunctionPanelByID(eliteMonsters);
  EXPECT_TRUE(isOpen("DailyMission")) << "nobody knows where they are";
  OpenFunctionPanelByID(monsters);
  EXPECT_FALSE(isOpen("DailyMission"));
  EXPECT_FALSE(isOpen("GEM")) << "he sees where he goes";
  for (int second = 0; second < 60 && !g_getPlayerFightStatu(); ++second) pass(1);
  EXPECT_TRUE(g_getPlayerFightStatu());
  OpenFunctionPanelByID(bronzeChests);
  EXPECT_TRUE(isOpen("shopMain")) << "he has none";
  OpenFunctionPanelByID(tower);
  EXPECT_THAT(problems, testing::IsEmpty());
  // Nothing was reported up to here, so the one problem belongs to 32, which leads nowhere. It is
  // expected and therefore cleared.
  OpenFunctionPanelByID(32);
  EXPECT_EQ(problems.size(), 1u);
  problems.clear();
}

}  // namespace
