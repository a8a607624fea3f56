/*
 * At 6480/10000 the offer hides the contact and its button leads to payMain; once
 * superMemberBadges is set to 6480, a freshly pushed offer names the contact instead.
 */
#include "base/settings.h"
#include "client.h"
#include "screens/offers.h"

namespace {

TEST_F(Client, SuperMembersLearnWhomTheyCanTurnTo) {
  enterPracticeWorld();
  UtiltityTool.superMemberContact = "小秦</F01,20,255-0-0-255,noneF/>";
  PushUI(UI_ShowGirlQQ());
  EXPECT_TRUE(reads("6480/10000"));
  EXPECT_FALSE(reads("小秦"));
  tap("前往充值");
  pass(0.5f);
  EXPECT_TRUE(isOpen("payMain"));
  EXPECT_FALSE(isOpen("SuperMember"));

  UtiltityTool.superMemberBadges = 6'480;
  PushUI(UI_ShowGirlQQ());
  EXPECT_TRUE(reads("您的专属客服：小秦＜/F01"));
  EXPECT_FALSE(reads("前往充值"));
}

}  // namespace
