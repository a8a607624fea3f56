/*
 * Claims rewards for goals and looks at goals->claimed or the screens afterwards. One test takes a
 * weapon for a level, the other logs out, moves the clock and comes back to be welcomed.
 */
#include "state/goals.h"
#include "base/server_clock.h"
#include "client.h"
#include "screens/quests.h"
#include "screens/start.h"

namespace {

struct GoalPages : Client {
  static constexpr double day = 24 * 60 * 60;
  bool claimed(int goal) { return goals->claimed.contains(goal); }
};

TEST_F(GoalPages, WeaponsComeWithTheLevel) {
  enterPracticeWorld();
  PushUI(UI_StageWeapon());
  pass(0.5f);
  const Node* first = withWords("人物等级  15/15", stage());
  ASSERT_TRUE(first);
  tap(*first->parent()->find("claim"));
  pass(0.5f);
  EXPECT_TRUE(claimed(201));
  EXPECT_FALSE(claimed(202));
  constexpr int beyondHisLevel = 206;
  // Called directly, without a button, so the refusal doesn't depend on what the page offers.
  claimGoal(beyondHisLevel);
  pass(0.5f);
  EXPECT_FALSE(claimed(beyondHisLevel));
}

TEST_F(GoalPages, ALongAbsenceIsWelcomedBack) {
  enterPracticeWorld();
  EXPECT_FALSE(goals->remains(GoalKind::comeback));
  g_LogOutGame();
  // Nine days pass between logout and login; the first login of the test shows that without an
  // absence no comeback goal remains.
  useTestClock(static_cast<double>(server.time()) + 9 * day);
  enterPracticeWorld();
  EXPECT_TRUE(*GOHOME_REWARD_STATUS);
  PushUI(openWelcomeBack());
  pass(0.1f);
  EXPECT_TRUE(isOpen("Common_GetRewardTips"));
  constexpr int take = 15882;
  tap(take);
  pass(0.5f);
  EXPECT_FALSE(*GOHOME_REWARD_STATUS);
  PushUI(openWelcomeBack());
  pass(0.5f);
  EXPECT_TRUE(reads("回归天数  1/2"));
}

}  // namespace
