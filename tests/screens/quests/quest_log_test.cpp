/*
 * Checks where the quest list stands: news must not move it, but choosing the other state starts
 * it from the top.
 */
#include "client.h"
#include "engine/list.h"
#include "state/quests.h"

namespace {

class TheQuestLog : public Client {};

TEST_F(TheQuestLog, BeginsAtTheFirstQuestOfAnotherKind) {
  enterPracticeWorld();
  constexpr int mainQuest = 1;
  // Thirty in each state, so that the list is long enough to scroll.
  MissionInfo->quests.assign(30, {mainQuest, QUESTDOING});
  MissionInfo->quests.insert(MissionInfo->quests.end(), 30, {mainQuest, QUESTNEW});
  PushUI(findScreen("MissionMain")->openSample());
  auto& quests = dynamic_cast<List&>(*shown("quests"));
  quests.toEnd();
  missionsChanged();
  EXPECT_FALSE(quests.atStart()) << "news leave the player where he looks";
  tap(Tag("state1"));
  EXPECT_EQ(quests.count(), 30);
  EXPECT_TRUE(quests.atStart());
}

}  // namespace
