/*
 * Follows the wheel from buying a pack, which brings a turn, to turning it by hand or by itself
 * and to the records of what was won. state() builds the message with the buys and turns that are
 * left and the pack on offer. Tests that need exact counts send it or install a handler; the
 * others rely on the answers of the practice world. Buying, refreshing and turning share one
 * request, so a handler that has to tell them apart must look at its operation.
 */
#include "state/fortune_wheel.h"
#include "draws.h"
#include "engine/sound.h"
#include "proto/wheels.pb.h"

namespace {

struct Wheel : Draws {
  Wheel() : Draws(ActivityMenu::Corona) {}
  static wheels::FortuneWheel state(int buys, int turns, int pack = 9) {
    wheels::FortuneWheel state;
    state.set_buytime(buys);
    state.set_rolltime(turns);
    state.set_itemindex(pack);
    return state;
  }
  static constexpr Tag turn = "turn", automatic = "automatic", discount = "discount";
};

TEST_F(Wheel, EveryPackThatIsBoughtTurnsItOnce) {
  tap(turn);
  pass(0.1f);
  EXPECT_TRUE(reads("剩余抽奖次数不足"));
  EXPECT_TRUE(reads("每充值100元宝可购买1次"));
  tap("购买");
  EXPECT_TRUE(reads("是否花费"));
  tap("确 定");
  pass(0.2f);
  EXPECT_TRUE(reads("当前可购买7次"));
  EXPECT_TRUE(reads("抽奖次数：1次"));
  // Counted after the purchase and before the turn, so that older records don't matter.
  const std::size_t wins = fortuneWheel->log.own.size();
  tap(turn);
  pass(1);
  EXPECT_TRUE(reads("抽奖次数：0次"));
  EXPECT_EQ(fortuneWheel->log.own.size(), wins + 1);
}

TEST_F(Wheel, WhatHeHasWonIsToldWhenTheLightHasStopped) {
  tap("购买");
  tap("确 定");
  pass(4);
  tell(wheels::FortuneWheelLog());
  tap(turn);
  pass(0.25f);
  EXPECT_TRUE(reads("抽奖次数：0次"));
  EXPECT_FALSE(reads("获得:"));
  EXPECT_FALSE(reads("您在洪福轮盘中获得"));
  // The list of all players mustn't give the win away early either. The test then goes back to his
  // own list, where the text is expected once the light stands still.
  tap("全服获奖记录");
  EXPECT_FALSE(reads("在洪福轮盘中获得"));
  tap("个人获奖记录");
  until([] { return reads("获得:") && reads("您在洪福轮盘中获得"); });
}

TEST_F(Wheel, ARecordThatComesAfterTheLightHasStoppedIsShown) {
  std::function<void()> record;
  player->on<wheels::TurnFortuneWheel>([&record](const auto&) {
    wheels::FortuneWheelTurned turned;
    turned.set_nitemindex(1);
    player->reply(turned);
    // The record is held back until the test calls it, two seconds after the tap, when the light
    // has already stopped. The page therefore can't rely on the stop alone to bring the record up.
    record = player->later([] {
      wheels::FortuneWheelLog log;
      log.add_my()->set_time(1);
      player->reply(log);
    });
  });
  tell(wheels::FortuneWheelLog());
  tell(state(0, 1));
  tap(turn);
  pass(2);
  EXPECT_FALSE(reads("您在洪福轮盘中获得"));
  record();
  pass(0.2f);
  EXPECT_TRUE(reads("您在洪福轮盘中获得"));
}

TEST_F(Wheel, OpensWithTheRecordsThatHeReadLast) {
  // The text of his own records contains that of the others, so finding the shorter one isn't
  // enough; the longer one must be absent as well.
  const auto showsOthers = [] { return reads("在洪福轮盘中获得") && !reads("您在洪福轮盘中获得"); };
  EXPECT_FALSE(showsOthers());
  tap("全服获奖记录");
  ASSERT_TRUE(showsOthers());
  findScreen("Activity_Corona")->close();
  open();
  EXPECT_TRUE(showsOthers());
}

TEST_F(Wheel, OnlyThePackThatHeAgreedToIsBought) {
  int bought = 0;
  player->on<wheels::TurnFortuneWheel>([&bought](const auto& request) {
    bought = request.itemindex();
    if (request.operation() == static_cast<int>(WheelOperation::refresh)) player->reply(state(2, 1, 13));
  });
  tell(state(3, 0, 10));
  tap("购买");
  tap("本次登录不再提示");
  tell(state(3, 0, 12));  // a late answer has changed the offer
  tap("确 定");
  pass(0.2f);
  // He agreed to pack 10, but 12 is on offer now. The confirmation leads to a new question instead
  // of a purchase, even though he has ticked that he doesn't want to be asked again.
  EXPECT_EQ(bought, 0);
  tap("确 定");
  pass(0.2f);
  EXPECT_EQ(bought, 12);
  tell(state(2, 1, 11));

  constexpr Tag buy = "buy", refresh = "refresh";
  tap(refresh);
  tap("确 定");
  EXPECT_FALSE(able(shown(buy))) << "the next offer is still to come";
  pass(0.2f);
  EXPECT_TRUE(able(shown(buy)));
}

TEST_F(Wheel, ASecondTapPaysForNothingWhileTheServerThinks) {
  int asked = 0;
  std::function<void()> answer;
  player->on<wheels::TurnFortuneWheel>([&](const auto&) { ++asked, answer = player->later([] {}); });
  tell(state(0, 5));
  tap(turn);
  tap(turn);
  pass(0.1f);
  EXPECT_TRUE(reads("请稍后操作，正在抽奖中！"));
  EXPECT_EQ(asked, 1);
  pass(6);  // the answer is lost
  const Command turning = commandOf<wheels::TurnFortuneWheel>(Direction::toServer);
  // Once the wait is given up, the next tap may send a request again; otherwise one lost answer
  // would lock the wheel.
  EXPECT_FALSE(isAwaited(turning));
  tap(turn);
  pass(0.1f);
  EXPECT_TRUE(isAwaited(turning));
}

TEST_F(Wheel, TurnsByItselfUntilNoTurnIsLeft) {
  int left = 3;
  // Each answer names a prize and then a state with one turn less, so three turns end at a count
  // of 0, and there the button for turning by hand is free again.
  player->on<wheels::TurnFortuneWheel>([&left](const auto&) {
    wheels::FortuneWheelTurned turned;
    turned.set_nitemindex(left);
    player->reply(turned);
    player->reply(state(0, --left));
  });
  tell(state(0, left));
  tap(automatic);
  EXPECT_TRUE(reads("自动转动会自动消耗剩余的抽奖次数，中途无法停止，是否确认？"));
  tap("确 定");
  pass(0.1f);
  EXPECT_FALSE(shown(turn)->touchable());
  pass(5);
  EXPECT_EQ(left, 0);
  EXPECT_TRUE(shown(turn)->touchable());
}

TEST_F(Wheel, ADoubleTapThatStopsItDoesntStartItAgain) {
  int left = 9;
  player->on<wheels::TurnFortuneWheel>([&left](const auto&) { player->reply(state(0, --left)); });
  tell(state(0, left));
  tap(automatic);
  // For tap() a plain string is text on the screen, so a tag written on the spot is wrapped in
  // Tag.
  tap(Tag("silence"));
  tap("确 定");
  pass(2);
  EXPECT_LT(left, 9);
  // If the second tap counted as well, the wheel would start again and the count would go on
  // falling during the next five seconds.
  doubleTap(automatic);
  const int unspent = left;
  pass(5);
  EXPECT_EQ(left, unspent);
}

TEST_F(Wheel, ItsIconHasADotWhileThereIsSomethingToBuyOrToTurn) {
  // The dot belongs to the icon of the activity, so it has to follow the messages while the screen
  // is closed.
  findScreen("Activity_Corona")->close();
  for (const auto& [buys, turns] : {std::pair(0, 2), {0, 0}, {1, 0}}) {
    tell(state(buys, turns));
    EXPECT_EQ(ActivityInfo->hasDot(ActivityMenu::Corona), buys + turns > 0);
  }
}

TEST_F(Wheel, WhatMayBeOfferedIsToldBesideIt) {
  tap("奖池说明");
  EXPECT_TRUE(reads("活动说明：\n活动期间充值元宝"));
  EXPECT_TRUE(reads("王者融魂石"));
  findScreen("Activity_Corona")->close();
  EXPECT_FALSE(isOpen("Activity_Corona_Tips"));
}

TEST_F(Wheel, OnlyACheaperPackBearsADiscount) {
  for (const auto& [pack, cheaper] : {std::pair(9, true), {16, false}}) {
    tell(state(1, 0, pack));
    EXPECT_EQ(shows(discount), cheaper);
  }
}

TEST_F(Wheel, WhoWantsNoMoreQuestionsIsAskedOnce) {
  constexpr int tick = 1;
  tap("刷新");
  EXPECT_TRUE(reads("是否花费20元宝刷新道具？"));
  tap(*findScreen("CommonTipBox4")->root()->find(tick));
  tap("确 定");
  pass(0.2f);
  // Taken after the first refresh has been paid, so the difference of 20 belongs to the second,
  // which goes through without a question.
  const std::int64_t before = ingots();
  tap("刷新");
  pass(0.2f);
  EXPECT_FALSE(isOpen("CommonTipBox4"));
  EXPECT_EQ(ingots(), before - 20);
}

TEST_F(Wheel, IsHeardWhenItCloses) {
  std::string sound;
  watchSounds([&sound](const std::string& path) { sound = path; });
  tap(Tag("close"));
  // The watcher refers to a local string and must be gone before the test ends.
  watchSounds({});
  EXPECT_EQ(sound, "sound/guanbiyinxiao.mp3");
}

}  // namespace
