/*
 * Drives the ranking screens of activities from a client in the practice world and reads back what
 * they show. Most tests open a ranking, pass a fraction of a second so that the answer can arrive,
 * and compare words, pages and the refresh button with the state in activityRanking. Where a test
 * changes that state by hand, it has to announce the change or reopen the screen before looking
 * again. Lists that are handed over directly, and donations, are checked in the same way.
 */
#include "base/requests.h"
#include "client.h"
#include "engine/pages.h"
#include "screens/activities.h"
#include "state/activity_ranking.h"
#include "state/donations.h"
#include "world/roles.h"

namespace {

constexpr Tag places = "places", ownPlace = "own place", ownValue = "own value", refresh = "refresh",
              refreshText = "refresh text";

struct RankingOfActivity : Client {
  RankingOfActivity() { enterPracticeWorld(); }
  // The list has to be on the screen, and the cast to a reference throws if the node found there
  // isn't a Pages.
  int pages() { return dynamic_cast<Pages&>(*shown(places)).count(); }
};

TEST_F(RankingOfActivity, TheServersCanBeAskedForAgainAfterAWhile) {
  constexpr int spending = 22;
  PlayerPool.getHero()->maxBadge = 12;
  openActivityRanking(spending);
  pass(0.3f);
  EXPECT_EQ(text(ownPlace), "我的排名:11");
  EXPECT_EQ(text(ownValue), "我的消费:0元宝   我的充值:12充值徽章");
  EXPECT_EQ(pages(), 2);
  EXPECT_FALSE(reads(std::to_string(activityRanking->places[0].score))) << "what others have paid is their own business";
  EXPECT_FALSE(shown(refresh)->touchable());
  pass(1.1f);
  EXPECT_THAT(text(refreshText), testing::EndsWith("秒后可刷新"));
  // Together with the passes before, 11.4 seconds have gone by since the opening, which is enough
  // for the countdown to give way to the plain caption.
  pass(10);
  EXPECT_EQ(text(refreshText), "刷新");
  dynamic_cast<Pages&>(*shown(places)).turnTo(1, 0);
  tap(refresh);
  pass(0.3f);
  EXPECT_FALSE(shown(refresh)->touchable());
  EXPECT_EQ(dynamic_cast<Pages&>(*shown(places)).page(), 1) << "he reads on there";
}

TEST_F(RankingOfActivity, SaysSoWhenNobodyIsOnIt) {
  openActivityRanking(3);
  pass(0.3f);
  EXPECT_FALSE(reads("暂无排名"));
  // Emptying the list changes only the state; the call after it makes the open screen draw itself
  // again.
  activityRanking->places.clear();
  activityRankingTold();
  EXPECT_TRUE(reads("暂无排名"));
}

TEST_F(RankingOfActivity, WhoDragsThePlacesUpSeesThoseBelow) {
  openActivityRanking(3);
  pass(0.3f);
  Pages& all = dynamic_cast<Pages&>(*shown(places));
  const Vec2 middle = all.screenPoint(all.centre());
  touchBegan(middle);
  // Six moves of 40 units, 0.03 seconds apart, imitate a finger that travels 240 units upwards
  // instead of jumping there.
  for (float way = 40; way <= 240; way += 40) {
    touchMoved(middle + Vec2{0, way});
    pass(0.03f);
  }
  touchEnded(middle + Vec2{0, 240});
  pass(1);
  EXPECT_EQ(all.page(), 1);
}

TEST_F(RankingOfActivity, CanBeAskedForAgainAfterALostAnswer) {
  openActivityRanking(3);
  pass(0.3f);
  // Without a waiting time left, only the unanswered request can still keep the button from being
  // touched.
  activityRanking->refreshAt = 0;
  findScreen("Activity_SpecialHandle_Rank")->close();
  PushUI(findScreen("Activity_SpecialHandle_Rank")->openSample());
  EXPECT_FALSE(shown(refresh)->touchable());
  endRequests();
  EXPECT_TRUE(shown(refresh)->touchable());
}

TEST_F(RankingOfActivity, TheHeroStandsAmongTheStrong) {
  constexpr int byPower = 3;
  openActivityRanking(byPower);
  pass(0.3f);
  const int place = activityRanking->myRank;
  // Places count from 1 and the list from 0, so place 0 would read in front of the list below.
  ASSERT_GT(place, 0);
  EXPECT_EQ(text(ownPlace), "我的排名:" + std::to_string(place));
  EXPECT_EQ(activityRanking->places[place - 1].name, PlayerPool.getHero()->fullname);
}

TEST_F(RankingOfActivity, EachKindTellsItsOwnValues) {
  // The own value is compared as a prefix: kind 4 is checked down to its level 85, kinds 17 and 77
  // only as far as their label.
  struct {
    int kind;
    const char *own, *first;
  } const cases[] = {{4, "我的等级:85", "1转15"}, {8, "我的光翼:1阶2星", "3阶3星"}, {10, "我的龙脉:第八重腾龙阶", "第七重蟠龙阶"},
                     {17, "我的官职:", ""},       {21, "我的消费:1688", ""},        {77, "我的未知:", ""}};
  for (const auto& [kind, own, first] : cases) {
    openActivityRanking(kind);
    pass(0.3f);
    EXPECT_THAT(text(ownValue), testing::StartsWith(own));
    EXPECT_TRUE(reads(first)) << kind;
    findScreen("Activity_SpecialHandle_Rank")->close();
  }
}

TEST_F(RankingOfActivity, AListThatIsGivenStaysAsItIs) {
  PushUI(UI_Activity_SpecialHandle_Rank(
      {.kind = 26, .names = {"甲", "乙", "丙", "丁", "戊", "己"}, .ownPlace = 3, .ownValue = "500元宝"}));
  pass(0.1f);
  EXPECT_EQ(text(ownPlace), "我的排名:3");
  EXPECT_EQ(text(ownValue), "我的充值:500元宝");
  EXPECT_EQ(pages(), 1);
  EXPECT_FALSE(shows(refresh));
}

TEST_F(RankingOfActivity, DonationsNameTheGiverAndTheGift) {
  // The number is the index of an offer, so 99 finds none and its giver is left out.
  donationsTold(540, {{"甲", 0}, {"乙", 99}, {"", 1}, {"</F01丙", 1}});
  pass(0.1f);
  EXPECT_TRUE(reads("甲"));
  EXPECT_TRUE(reads("丙"));
  EXPECT_FALSE(reads("乙")) << "there is no such offer";
}

TEST_F(RankingOfActivity, OffersAreCountedInTheOrderOfTheirKeys) {
  // The rows stand in reverse on purpose: index 0 has to mean key 71, the smaller one, and not the
  // row written first.
  writeTable("huodongzi", "编号,主条目|mainId,子条目|subId,奖励物品|awardItem\n72,7,2,701002:1\n71,7,1,701001:1\n");
  donationsTold(7, {{"甲", 0}});
  pass(0.1f);
  EXPECT_TRUE(reads("金币"));
  EXPECT_FALSE(reads("元宝", *findScreen("DonationMain")->root()));
}

TEST_F(RankingOfActivity, ALateAnswerAboutAnotherRankingIsLeftOut) {
  openActivityRanking(4);
  pass(0.3f);
  const std::string own = text(ownValue);
  // Asks for kind 10 behind the back of the screen, which still shows kind 4 and must ignore the
  // answer.
  sendMsg_22_3(10);
  pass(0.3f);
  EXPECT_EQ(text(ownValue), own);
  EXPECT_TRUE(reads("1转15"));
}

}  // namespace
