/*
 * Plays the arena page as a player would, by taps on tagged nodes, and checks the words on the
 * screen against ArenaInfo and the hero. HomeArena enters the practice world and opens the page
 * before each of its tests. pass() gives requests time to be answered, so a check placed before it
 * sees the page while it still waits. Some tests write to ArenaInfo or to the practice character
 * to bring about a state that play would reach slowly.
 */
#include "base/requests.h"
#include "base/server_clock.h"
#include "beginner.h"
#include "client.h"
#include "player.h"
#include "screens/arena.h"
#include "slow_line.h"
#include "state/contests.h"
#include "state/resources.h"
#include "world/roles.h"

namespace {

constexpr Tag yes = "yes", no = "no", otherRivals = "other rivals";

class HomeArena : public Client {
 protected:
  HomeArena() {
    enterPracticeWorld();
    PushUI(UI_arenaMain());
    pass(0.2f);
  }
};

TEST_F(HomeArena, ARivalIsChallengedAtOnce) {
  ArenaInfo->leftTime = 2;
  arenaChanged();
  const int before = ArenaInfo->rank;
  EXPECT_TRUE(reads("剩余挑战次数：2"));
  tap(Tag("challenge"));
  // Checked before any pass(), so the request is still open and a second rival can't be challenged
  // meanwhile.
  EXPECT_FALSE(shown(otherRivals)->touchable()) << "until the answer comes";
  pass(0.2f);
  EXPECT_TRUE(shown(otherRivals)->touchable());
  EXPECT_TRUE(reads("挑战成功") || reads("挑战失败"));
  // A victory lowers the number of the rank and a defeat leaves it, so this holds for both
  // outcomes.
  EXPECT_LE(ArenaInfo->rank, before);
}

TEST_F(HomeArena, TheFirstHasSomebodyToChallengeOnAnotherDay) {
  // This is the rank in the practice world's own record, not in ArenaInfo, so the page has to ask
  // for it again.
  int& rank = player->character.grown["home arena"][0];
  rank = 1;
  askForArena(true);
  pass(0.2f);
  EXPECT_TRUE(ArenaInfo->rivals.empty());
  useTestClock(server.time() + 24 * 60 * 60);
  pass(2);
  EXPECT_FALSE(ArenaInfo->rivals.empty());
}

TEST_F(HomeArena, HisRankIsPaidAtMidnight) {
  const std::int64_t ingots = heldOf(GRT_YB);
  pass(1);
  EXPECT_EQ(heldOf(GRT_YB), ingots);
  useTestClock(server.time() + 24 * 60 * 60);
  pass(2);
  EXPECT_EQ(heldOf(GRT_YB), ingots + 80) << "as the page promises";
}

TEST_F(HomeArena, ADoubleTapChallengesOneRival) {
  const int before = ArenaInfo->leftTime;
  const Node& button = *shown("challenge");
  // Worked out before the first tap, because the answer may rebuild the list, and the second touch
  // must land on the same spot.
  const Vec2 place = button.screenPoint(button.centre());
  tap(button);
  pass(0.2f);
  touch(place);
  pass(0.2f);
  EXPECT_EQ(ArenaInfo->leftTime, before - 1) << "another one stands there now";
}

TEST_F(HomeArena, ARefusedChallengeLeavesTheOtherRivalsWithinReach) {
  ArenaInfo->leftTime = 2;
  arenaChanged();
  tap(Tag("challenge"));
  endRequests();
  EXPECT_TRUE(shown(otherRivals)->touchable());
}

TEST_F(HomeArena, AnotherChallengeIsBoughtAndFollowsByItself) {
  for (int left = ArenaInfo->leftTime; left > 0; --left) {
    tap(Tag("challenge"));
    pass(0.2f);
  }
  ASSERT_EQ(ArenaInfo->leftTime, 0);
  pass(4);  // until the messages have faded
  tap(Tag("challenge"));
  // The price depends on the rank, which depends on how the fights above went.
  EXPECT_TRUE(reads("是否花费20元宝增加一次挑战次数？") || reads("是否花费30元宝增加一次挑战次数？"));
  tap(no);
  pass(0.2f);
  // This works only because the earlier results have faded; their words would be found here too.
  EXPECT_FALSE(reads("挑战成功") || reads("挑战失败"));
  tap(Tag("challenge"));
  tap(yes);
  pass(0.3f);
  EXPECT_TRUE(reads("挑战成功") || reads("挑战失败"));
  EXPECT_EQ(ArenaInfo->leftTime, 0);

  ArenaInfo->rank = 99'999;  // the table has no price for this rank
  tap(Tag("challenge"));
  EXPECT_FALSE(isOpen("CommonTipBox"));
}

TEST_F(HomeArena, WhoThinksAboutAPurchasePaysForNothingThatHasChanged) {
  ArenaInfo->leftTime = 0;
  ArenaInfo->rank = 11;
  tap(Tag("challenge"));
  EXPECT_TRUE(reads("是否花费30元宝"));
  ArenaInfo->rank = 1;
  pass(0.1f);
  EXPECT_TRUE(reads("是否花费50元宝"));
  // With attempts left again, a yes to the open question must start the fight without taking the
  // 50 ingots.
  ArenaInfo->leftTime = 2;  // like on a new day
  const std::int64_t ingots = PlayerPool.getHero()->dwZhuGold;
  tap(yes);
  pass(0.3f);
  EXPECT_TRUE(reads("挑战成功") || reads("挑战失败"));
  EXPECT_EQ(PlayerPool.getHero()->dwZhuGold, ingots);
}

TEST_F(HomeArena, NamesSayWhichServerSomebodyComesFrom) {
  PlayerPool.getHero()->strName = "[青云]" + PlayerPool.getHero()->fullname;
  // The first name has no server in brackets and gets the hero's; the second keeps its own.
  ArenaInfo->rivals = {{3, "顾长风", 1200, 1, 2}, {4, "[凌霄]沐晚晴", 900, 0, 1}};
  arenaChanged();
  EXPECT_TRUE(reads("[青云]顾长风") && reads("排名:3") && reads("战力:1200"));
  EXPECT_TRUE(reads("[凌霄]沐晚晴"));
  EXPECT_FALSE(reads("[青云][凌霄]沐晚晴"));
}

TEST_F(HomeArena, TheResultOfAFightStaysInView) {
  // A copy, because the challenge changes ArenaInfo, while the texts below need the old rank and
  // rival.
  const ArenaRecord before = *ArenaInfo;
  const ArenaRecord::Rival& rival = before.rivals.front();
  ASSERT_GT(PlayerPool.getHero()->nFighting, rival.fightscore);
  tap(Tag("challenge"));
  pass(6);  // until the message has faded
  EXPECT_TRUE(reads("战胜 " + rival.name));
  EXPECT_TRUE(reads("战力 " + std::to_string(PlayerPool.getHero()->nFighting) + " 对 " + std::to_string(rival.fightscore)));
  EXPECT_TRUE(reads("排名 " + std::to_string(before.rank) + " → " + std::to_string(rival.nowrank)));
  challenged(false, ArenaInfo->rank, ArenaInfo->rivals.front().name);  // as if he had lost
  EXPECT_TRUE(reads("不敌 " + ArenaInfo->rivals.front().name) && reads("排名 不变"));
}

// The order of the bases matters: OnSlowLine is constructed before HomeArena enters the practice
// world.
struct FarArena : OnSlowLine, HomeArena {};
TEST_F(FarArena, AResultNamesTheRivalWhomItIsAbout) {
  const std::vector<ArenaRecord::Rival> rivals = ArenaInfo->rivals;
  SlowLine::seconds = 1;
  sendMsg_7_53(rivals.back().nowrank, rivals.back().name);
  // Only 0.2 of the 1 second has gone by, so the first answer is still under way at the next tap.
  pass(0.2f);
  tap(Tag("challenge"));  // of the first one
  ASSERT_TRUE(soon(3, [&] { return reads("战胜 ") || reads("不敌 "); }));
  EXPECT_TRUE(reads("战胜 " + rivals.back().name));
}

struct BeginnersArena : BeginnersClient {};
TEST_F(BeginnersArena, AlwaysHasARivalWhomTheHeroCanBeat) {
  begin(0, 45);
  askForArena(true);
  pass(0.2f);
  for (int victories = 0; victories < 3; ++victories) {
    ASSERT_EQ(ArenaInfo->rivals.size(), 4) << "after " << victories << " victories";
    const ArenaRecord::Rival weakest = ArenaInfo->rivals.back();
    sendMsg_7_53(weakest.nowrank, weakest.name);
    pass(0.2f);
    EXPECT_LE(ArenaInfo->rank, weakest.nowrank);
  }
}

}  // namespace
