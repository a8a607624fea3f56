/*
 * Checks how the tabs of the ranking page choose a board and how the page copes with late, refused
 * and empty answers. Each choice asks for a ranking whose type combines both rows of tabs, and
 * RankList holds the board that was answered last.
 */
#include "state/ranking.h"
#include "client.h"
#include "engine/list.h"
#include "player.h"
#include "proto/ranking.pb.h"
#include "state/function_gate.h"
#include "state/observed.h"
#include "world/roles.h"

namespace {

constexpr Tag boards = "boards", classes = "classes", ranks = "ranks";

class RankingTest : public Client {
 protected:
  RankingTest() {
    enterPracticeWorld();
    FunctionOpen.OpenPanelByFunctionId(features::rankings);
    pass(0.2f);
  }
  // Waits for the answer, so GetCurRankType() can be read right afterwards.
  void choose(int tabs, int tab) {
    shown(tabs)->children()[tab]->find("tab button")->tap();
    pass(0.2f);
  }
};

TEST_F(RankingTest, EachTabAsksForItsRanking) {
  EXPECT_EQ(RankList->GetCurRankType(), 3);
  choose(classes, 3);
  EXPECT_EQ(RankList->GetCurRankType(), 2);
  for (const RankedPlayer& player : RankList->players) EXPECT_EQ(player.job, 2);
  choose(boards, 1);
  // The types seen here fit four per board: tab 3 of the classes adds 2 and tab 0 adds 3, which
  // gives 4 + 2 = 6 now and 4 + 3 = 7 below.
  EXPECT_EQ(RankList->GetCurRankType(), 6);
  choose(classes, 0);
  EXPECT_EQ(RankList->GetCurRankType(), 7);
  EXPECT_TRUE(reads("1转15级"));
}

TEST_F(RankingTest, AnAnswerThatComesLateLeavesTheChosenBoard) {
  findScreen("RankingPage")->close();
  FunctionOpen.OpenPanelByFunctionId(features::rankings);
  // Taps directly instead of using choose(), so that the second request goes out before the first
  // answer is awaited. RankList may end with the warriors' type 0, but the page must keep to the
  // tab tapped last.
  for (const int tab : {1, 0}) shown(classes)->children()[tab]->find("tab button")->tap();
  pass(0.3f);
  ASSERT_EQ(RankList->GetCurRankType(), 0) << "the warriors' answer is the last";
  EXPECT_TRUE(reads("醉卧长安")) << "a mage";
}

TEST_F(RankingTest, ARefusalLeavesTheBoardThatIsThere) {
  choose(classes, 3);
  player->on<ranking::RankRequest>([](const ranking::RankRequest&) { return Refusal::notPossible; });
  choose(boards, 1);
  choose(classes, 1);
  EXPECT_EQ(RankList->GetCurRankType(), 2);
  player->on<ranking::RankRequest>([](const ranking::RankRequest& request) {
    ranking::RankRecord told;
    told.set__type(request.ranktype());
    player->reply(told);
  });
  choose(boards, 1);
  // The refused tap on class tab 1 must leave no trace: 6 is the second board with the class of
  // the board still shown.
  EXPECT_EQ(RankList->GetCurRankType(), 6) << "the tabs were those of the board";
}

TEST_F(RankingTest, APlayerOfTheListCanBeLookedAt) {
  choose(classes, 2);  // mages; the hero is a warrior
  dynamic_cast<List&>(*shown(ranks)).at(0)->find("player")->tap();
  pass(0.3f);
  EXPECT_TRUE(isOpen("ObservePanel"));
  EXPECT_EQ(OtherInfo->hero.strName, RankList->players[0].name);
  EXPECT_TRUE(reads("魔法攻击")) << "the attributes are those of his class, not of the hero's";
  EXPECT_FALSE(shows(Tag("clear pk"))) << "nobody buys off another one's PK value";
  EXPECT_NE(PlayerPool.getHero()->strName, OtherInfo->hero.strName);
}

}  // namespace
