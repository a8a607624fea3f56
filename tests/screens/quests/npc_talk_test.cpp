#include "base/roles.h"
#include "client.h"
#include "state/quests.h"

namespace {

constexpr int firstRow = 6427, firstWords = 3549, automatic = 6017;
constexpr int accept = 37140, caption = 37548;

class NpcTalk : public Client {
 protected:
  NpcTalk() { enterPracticeWorld(); }
  bool waitFor(int tag) {
    for (int second = 0; second < 60 && !shows(tag); ++second) pass(1);
    return shows(tag);
  }
};

TEST_F(NpcTalk, AQuestIsDoneFromTheTrackerAlone) {
  const std::int64_t gold = PlayerPool.getHero()->dwGold;
  EXPECT_THAT(text(firstWords), testing::StartsWith("[主]城主的召见(可接)"));
  for (const char* words : {"接受任务", "完成任务"}) {
    tap(firstRow);
    ASSERT_TRUE(waitFor(accept));
    EXPECT_EQ(text(caption), words);
    tap(accept);
    pass(0.2f);
  }
  EXPECT_THAT(text(firstWords), testing::StartsWith("[主]失踪的古剑(可接)"));
  EXPECT_EQ(PlayerPool.getHero()->dwGold, gold + 60000);
}

TEST_F(NpcTalk, TheHeroGoesOnWithTheMainQuestByHimself) {
  tap(automatic);
  const int level = PlayerPool.getHero()->dwLevel;
  for (int talks = 0; talks < 12; ++talks) {
    ASSERT_TRUE(waitFor(accept)) << talks;
    tap(accept);
    pass(0.2f);
  }
  EXPECT_EQ(PlayerPool.getHero()->dwLevel, level + 1);
  EXPECT_FALSE(reads("[主]"));
  pass(10);
  EXPECT_FALSE(shows(accept));
}

}  // namespace
