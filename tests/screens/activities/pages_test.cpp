#include "base/roles.h"
#include "client.h"
#include "engine/list.h"
#include "screens/activities.h"
#include "screens/kit/activity_hub.h"

namespace {

class Pages : public Client {
 protected:
  Pages() { enterPracticeWorld(); }
  void open(int pageType) {
    ASSERT_TRUE(g_OpenActivityPanel(ActivityMenu::Operate2, pageType));
    pass(0.3f);
  }
  static NodeRef row(const char* page, int index) { return findScreen(page)->root()->find<List>(2)->at(index); }
  static std::string words(NodeRef row, int tag) { return row->find<Label>(tag)->text(); }
};

TEST_F(Pages, RankingsSayWhoGetsIn) {
  constexpr std::pair<int, const char*> conditions[] = {
      {66, "入榜条件：消费达到1000元宝,且充值达到500元宝可入榜。"},
      {71, "入榜条件：充值达到1000元宝可入榜。"},
      {100, "入榜条件：寻宝达到50次，且本次活动充值金额达到1000元宝可入榜。"}};
  for (const auto& [type, condition] : conditions) {
    open(type);
    EXPECT_TRUE(reads(condition)) << type;
    EXPECT_EQ(reads("我的名次：23"), type == 100);
    findScreen("Activity_Operate2")->close();
  }
  EXPECT_EQ(g_Operate2GetCostValue(), 1688);
}

TEST_F(Pages, AnOfferIsBoughtUntilItsLimitIsReached) {
  open(65);
  const std::int64_t before = PlayerPool.getHero()->dwZhuGold;
  const NodeRef offer = row("DiscountShop", 4);  // a thunder stone, one for each player
  EXPECT_EQ(words(offer, 1), "个人限购0/1个");
  offer->find(2)->tap();
  pass(0.2f);
  EXPECT_EQ(words(offer, 1), "个人限购1/1个");
  EXPECT_FALSE(offer->find(2)->visible());
  EXPECT_EQ(PlayerPool.getHero()->dwZhuGold, before - 528);
  EXPECT_EQ(words(row("DiscountShop", 2), 1), "全服限购600个");
}

TEST_F(Pages, TheChosenTierIsClaimed) {
  open(67);
  Node& page = *findScreen("Tiers")->root();
  const auto dot = [&](int tier) { return page.find(tier)->find(22)->visible(); };
  ASSERT_TRUE(dot(11) && dot(12) && dot(13));
  EXPECT_FALSE(dot(14));
  page.find(12)->tap();
  page.find(5)->tap();
  pass(0.2f);
  EXPECT_TRUE(dot(11));
  EXPECT_FALSE(dot(12));
  EXPECT_TRUE(reads("已领取"));
}

TEST_F(Pages, NewsLeadToWhatTheyAreAbout) {
  open(201);
  findScreen("Announcement")->root()->find(4)->tap();
  EXPECT_TRUE(isOpen("payMain"));
  EXPECT_FALSE(isOpen("Activity_Operate2"));
  EXPECT_FALSE(isOpen("Announcement"));
}

TEST_F(Pages, GoalsOfAGroupStandTogether) {
  open(122);
  ASSERT_TRUE(row("RewardList", 3));
  EXPECT_EQ(words(row("RewardList", 0), 1), "通关经验副本5次（5/5）");
  EXPECT_EQ(words(row("RewardList", 3), 1), "通关内功副本5次（5/5）");
}

}  // namespace
