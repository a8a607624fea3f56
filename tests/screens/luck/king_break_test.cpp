/*
 * Plays the King Break page through single tries, ten tries, claims and exchanges, and checks what
 * it shows between a request and its answer. A confirmed try is answered by a KingBreakTried and
 * then by the new state, and the page holds that state back while the wheel spins. Some tests let
 * the practice world answer; others replace its handler with player->on or hand over messages with
 * tell, to choose what comes and when.
 */
#include "state/king_break.h"
#include "draws.h"
#include "engine/list.h"
#include "proto/draws.pb.h"

namespace {

struct KingBreak : Draws {
  KingBreak() : Draws(ActivityMenu::KingBreak) {}
  static constexpr Tag experience = "experience", tryOnce = "try once", tryTen = "try ten", claiming = "claim",
                       claimText = "claim text", next = "next", back = "back", trade = "exchange", light = "light1";
  // With an item above 0 a reward is drawn and can be claimed; with 0 there is none. Tests vary
  // the stage, the experience and the item, and the rest stays fixed.
  static draws::KingBreak state(int level, int exp, int item = 2) {
    draws::KingBreak state;
    state.set_nticktnum(9);
    state.set_nawardtime(2);
    state.set_nlevel(level);
    state.set_nexp(exp);
    state.set_nitemindex(item);
    state.set_ncanget(item > 0);
    state.set_nscore(70);
    return state;
  }
};

TEST_F(KingBreak, AClimberTriesClaimsAndBeginsAnew) {
  EXPECT_EQ(text(experience), "当前闯关经验：60/150");
  tap(claiming);
  EXPECT_FALSE(reads("是否确认领取")) << "nothing is drawn yet";
  tap(tryOnce);
  EXPECT_TRUE(reads("是否花费1勇士之心和50元宝参与闯关？"));
  tap("确 定");
  pass(0.2f);
  // The tickets fall from 36 to 35 as soon as the answer is there, while the label below must keep
  // the old experience until the wheel stops.
  EXPECT_EQ(kingBreak->nTicktNum, 35);
  tap(tryOnce);
  EXPECT_TRUE(reads("物品抽取中，请稍后处理"));
  EXPECT_EQ(text(experience), "当前闯关经验：60/150") << "the wheel still spins";
  until([] { return able(findScreen("Activity_KingBreak")->root()->find(claiming)); });
  pass(4);
  EXPECT_NE(text(experience), "当前闯关经验：60/150");
  tap(claiming);
  EXPECT_TRUE(reads("领取完毕活动会恢复至初始状态"));
  tap("确定");
  pass(0.2f);
  EXPECT_EQ(text(experience), "当前闯关经验：0/100");
  EXPECT_EQ(text(claimText), "领取奖励(2)");
}

TEST_F(KingBreak, OnlyTheRewardThatHeAgreedToIsClaimed) {
  int claims = 0;
  player->on<draws::ClaimKingBreak>([&claims](const auto&) { ++claims; });
  std::function<void()> answer;
  draws::KingBreakTried tried;
  tried.set_result(1);
  tried.set_kind(2);
  // The answer is kept instead of sent, so that the test can let it arrive at a chosen moment. It
  // brings item 3 in place of item 2.
  player->on<draws::TryKingBreak>(
      [&](const auto&) { answer = player->later([&] { player->reply(tried), player->reply(state(2, 80, 3)); }); });
  tell(state(2, 60, 2));
  tap(tryTen);
  tap("确 定");
  tap(claiming);
  tap("确定");
  pass(0.2f);
  EXPECT_EQ(claims, 0) << "the try is still to be answered";

  // This question is about item 2. The answer then makes it item 3, so the agreement no longer
  // fits and no claim may be sent.
  tap(claiming);
  answer();
  pass(0.1f);
  tap("确定");
  pass(0.2f);
  EXPECT_EQ(claims, 0) << "it is another one by now";
  // A question stands open again without another tap on the claim button, and agreeing to this one
  // claims the new reward.
  tap("确定");
  pass(0.2f);
  EXPECT_EQ(claims, 1);
}

TEST_F(KingBreak, TenTriesAtOnceDontSpinAndAskForThemselves) {
  tap(tryTen);
  EXPECT_TRUE(reads("十连闯关自动跳过动画，中途不可中止！"));
  tap("勾选本次登陆不再提示");
  tap("确 定");
  pass(0.2f);
  EXPECT_EQ(kingBreak->nTicktNum, 26);
  tap(tryTen);
  pass(0.2f);
  EXPECT_EQ(kingBreak->nTicktNum, 16) << "asks no more, and is ready at once";
  // The silence chosen for ten tries doesn't cover a single one, which still asks.
  tap(tryOnce);
  EXPECT_TRUE(reads("元宝参与闯关？"));
}

TEST_F(KingBreak, AStageInViewIsNotThePresentOne) {
  tell(state(3, 500));
  EXPECT_EQ(text(experience), "当前闯关经验：MAX");
  tap(next);
  pass(0.5f);
  EXPECT_FALSE(shows(tryOnce));
  EXPECT_FALSE(shows(claiming));
  EXPECT_FALSE(shows(light)) << "the light of the reward that is drawn";
  // A new state of the present stage must not pull the view back to it; only the player's own tap
  // does that.
  tell(state(3, 510));
  EXPECT_FALSE(shows(tryOnce)) << "he still looks at the other one";
  tap(back);
  pass(0.5f);
  EXPECT_TRUE(shows(tryOnce));
  EXPECT_TRUE(shows(light));
}

TEST_F(KingBreak, WhatATryDrawsIsSeenWhereverHeLooks) {
  tell(state(2, 60));
  // The empty handler leaves the try unanswered, so he can look at another stage before the result
  // comes.
  player->on<draws::TryKingBreak>([](const auto&) {});
  tap(tryOnce);
  tap("确 定");
  tap(next);
  pass(0.5f);
  ASSERT_FALSE(shows(tryOnce));
  draws::KingBreakTried tried;
  tried.set_event(2);
  tried.set_result(1);
  tried.set_kind(1);
  tell(tried);
  tell(state(2, 80));
  // The result itself brings the view back to the present stage, at once, so that he sees the
  // wheel.
  EXPECT_TRUE(shows(tryOnce));
  pass(6);
  EXPECT_TRUE(shows(light));
}

TEST_F(KingBreak, TheNextStageWaitsUntilTheWheelHasTold) {
  tell(state(2, 90));
  player->on<draws::TryKingBreak>([](const auto&) {
    draws::KingBreakTried tried;
    tried.set_event(2);
    tried.set_result(1);
    tried.set_kind(1);
    player->reply(tried);
    player->reply(state(3, 0));
  });
  tap(tryOnce);
  tap("确 定");
  // Looks every tenth of a second for six seconds, because the buttons would vanish only briefly
  // if the page went through another stage on its way.
  for (int tenths = 0; tenths < 60; ++tenths) {
    pass(0.1f);
    EXPECT_TRUE(shows(tryOnce)) << tenths;
  }
  EXPECT_EQ(text(experience).substr(0, text(experience).find('/')), "当前闯关经验：0");
}

TEST_F(KingBreak, WithoutClaimsNothingCanBeDone) {
  draws::KingBreak told = state(2, 0);
  // A reward is drawn in this state, yet without claims left even the claim button is off, and its
  // text loses the number in brackets.
  told.set_nawardtime(0);
  tell(told);
  for (const Tag button : {tryOnce, tryTen, claiming}) EXPECT_FALSE(able(shown(button))) << button;
  EXPECT_EQ(text(claimText), "领取奖励");
  EXPECT_FALSE(kingBreak->waits());
}

TEST_F(KingBreak, AnAnswerThatNeverComesLocksNothing) {
  std::function<void()> answer;
  // The kept answer is never called. The page refuses another try while it waits, but gives up
  // waiting within about ten seconds.
  player->on<draws::TryKingBreak>([&](const auto&) { answer = player->later([] {}); });
  tap(tryTen);
  tap("确 定");
  pass(0.2f);
  tap(tryTen);
  EXPECT_TRUE(reads("物品抽取中，请稍后处理"));
  pass(10);
  tap(tryTen);
  EXPECT_TRUE(reads("十连闯关自动跳过动画"));
}

TEST_F(KingBreak, PointsAreExchanged) {
  tap(tryTen);
  tap("确 定");
  pass(0.3f);
  tap(trade);
  pass(0.2f);
  EXPECT_TRUE(reads("当前积分:100"));
  EXPECT_TRUE(reads("今日限兑5次"));
  EXPECT_TRUE(reads("活动期限兑2次"));
  const auto offer = [](int row) {
    return findScreen("Activity_KingBreak_Exchange")->root()->find<List>("goods")->at(row)->find("exchange");
  };
  EXPECT_FALSE(able(offer(2))) << "he lacks the points";
  tap(*offer(0));
  pass(0.2f);
  // The first offer costs 50 of the 100 points and one of its five exchanges for the day.
  EXPECT_TRUE(reads("今日限兑4次"));
  EXPECT_TRUE(reads("当前积分:50"));
}

}  // namespace
