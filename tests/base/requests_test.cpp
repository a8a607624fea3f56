#include "base/requests.h"
#include "base/request_end.h"

#include <google/protobuf/text_format.h>

#include "proto/activities.pb.h"
#include "proto/equipment.pb.h"
#include "proto/logic.pb.h"
#include "proto/login.pb.h"
#include "proto/shop.pb.h"
#include "state/growing.h"
#include "test_server.h"

namespace {

class Requests : public TestServer {
 protected:
  Requests() {
    button = NodeRef(stage().addNew<Node>());
    button->setSize({100, 100});
    button->setPosition(600, 300);
    button->onTap([this] {
      send(logic::GrowInnerPower());
      whenEnded([this](bool answered) { ended = answered; });
    });
  }
  int arrived() {
    FrameReader frames;
    frames.add(client->receive());
    int count = 0;
    while (const std::optional<Frame> message = frames.next())
      count += message->command == commandOf<logic::GrowInnerPower>(Direction::toServer);
    return count;
  }
  void refuse(Command command) {
    constexpr int notEnough = 40006;
    equipment::Refused refused;
    refused.set_message(notEnough);
    refused.set_main(command.main);
    refused.set_sub(command.sub);
    tell(refused);
  }

  NodeRef button;
  std::optional<bool> ended;
};

TEST_F(Requests, TheSameIsAskedForOnceUntilTheServerHasSpokenOrIsSilentForLong) {
  const Command command = commandOf<logic::GrowInnerPower>(Direction::toServer);
  struct Case {
    const char* what;
    bool answers;
    std::function<void()> happens;
  };
  for (const auto& [what, answers, happens] : {Case{"the answer", true, [&] { tell(equipment::Grown()); }},
                                      {"a refusal", false, [&] { refuse(command); }},
                                      {"a refusal of whatever it was", false, [&] { refuse({}); }},
                                      {"silence", false, [&] { pass(5); }}}) {
    SCOPED_TRACE(what);
    button->tap();
    EXPECT_TRUE(button->waiting());
    button->tap();
    send(logic::GrowInnerPower());  // by another way
    EXPECT_EQ(arrived(), 1);
    tell(equipment::Items());
    refuse({9, 9});
    pass(1);
    EXPECT_TRUE(button->waiting()) << "none of this has answered it";
    EXPECT_EQ(ended, std::nullopt);

    happens();
    EXPECT_FALSE(button->waiting());
    EXPECT_EQ(std::exchange(ended, {}), answers);
    EXPECT_EQ(arrived(), 0) << "nothing is sent by itself";
    button->tap();
    EXPECT_EQ(arrived(), 1);
    tell(equipment::Grown());
    EXPECT_TRUE(button->waiting()) << "a finger may be on its way for the second half of a double tap";
    pass(0.2f);
    EXPECT_FALSE(button->waiting());
    ended.reset();
  }
}

TEST_F(Requests, WhatIsPaidForIsSeenBeforeItIsPaidAgain) {
  constexpr struct {
    const char* what;
    int ingots;
    bool isSeenFirst;
    int sent;  // by a slow double tap
  } cases[] = {{"a step of growth", 100, false, 2}, {"a purchase", 90, false, 1}, {"an exchange", 90, true, 1}};
  logic::HeroRecord hero;
  hero.set_id(7);
  hero.set_dwzhugold(100);
  tell(hero);
  for (const auto& [what, ingots, isSeenFirst, sent] : cases) {
    SCOPED_TRACE(what);
    button->onTap([isSeenFirst] {
      send(logic::GrowInnerPower());
      if (isSeenFirst) seenBeforeAgain();
    });
    const Vec2 finger = button->screenPoint(button->centre());
    tap(*button);
    hero.set_dwzhugold(ingots);
    tell(hero);
    tell(equipment::Grown());
    pass(0.15f);
    touch(finger);
    EXPECT_EQ(arrived(), sent);
    tell(equipment::Grown());
    pass(0.5f);
    touch(finger);
    EXPECT_EQ(arrived(), 1) << "he means it";
    tell(equipment::Grown());
    pass(0.5f);
  }
}

TEST_F(Requests, WhoTurnsToSomethingElseWaitsForNoAnswerUnlessHeAsksAgain) {
  std::optional<bool> late;
  const Listening listening = hasGrown.listen([&](int, int) { late = isLate(); });
  const NodeRef other(stage().addNew<Node>());
  other->onTap([] { PushUI(NodeRef(*make<Node>())); });
  for (const bool turns : {false, true}) {
    button->tap();
    pass(0.5f);
    if (turns) other->tap();
    else PushUI(NodeRef(*make<Node>()));  // by itself
    tell(equipment::Grown());
    EXPECT_EQ(late, turns);
  }
  button->tap();
  pass(0.5f);
  other->tap();
  pass(0.5f);
  send(logic::GrowInnerPower());  // from another window
  tell(equipment::Grown());
  EXPECT_EQ(late, false);
}

template <class Message>
Message with(const char* fields) {
  Message message;
  EXPECT_TRUE(google::protobuf::TextFormat::ParseFromString(fields, &message)) << fields;
  return message;
}

// Else a second tap would pay once more for what is already on its way.
TEST_F(Requests, NewsThatLooksLikeAnAnswerEndsNoWait) {
  using equipment::Grown, equipment::Items;
  int checked = 0;
  const auto check = [&](const auto& request, const auto& news, const auto& answer) {
    SCOPED_TRACE(request.GetDescriptor()->full_name() + ": " + news.ShortDebugString());
    const Command command = commandOf(request.GetDescriptor(), Direction::toServer);
    send(request);
    ASSERT_TRUE(isAwaited(command));
    tell(news);
    EXPECT_TRUE(isAwaited(command));
    tell(answer);
    EXPECT_FALSE(isAwaited(command)) << answer.ShortDebugString();
    ++checked;
  };
  check(logic::GrowInnerPower(), with<Grown>("function: OFFICIAL_RANK merit: 9"), with<Grown>("function: INNER_POWER errorcode: 50001"));
  check(activities::Promotion(), with<Grown>("function: OFFICIAL_RANK merit: 9"),
        with<Grown>("function: OFFICIAL_RANK levels { key: 0 value: 2 }"));
  check(with<equipment::RaisePower>("function: HOLY_SOUL"), with<Grown>("function: WAR_SPIRIT levels { key: 0 value: 2 }"),
        with<Grown>("function: HOLY_SOUL levels { key: 0 value: 2 }"));
  check(with<shop::Buy>("goodsId: 1001 dwBaseID: 702002"), with<Items>("items { i64ItemID: 5 dwBaseID: 702012 dwCount: 1 }"),
        with<Items>("items { i64ItemID: 6 dwCount: 3 }"));
  tell(with<Items>("items { i64ItemID: 8 dwBaseID: 801034 dwCount: 1 } items { i64ItemID: 9 dwBaseID: 702002 dwCount: 1 }"));
  check(with<shop::Buy>("goodsId: 1001 dwBaseID: 702002"), with<Items>("items { i64ItemID: 8 dwCount: 2 }"),
        with<Items>("items { i64ItemID: 9 dwCount: 2 }"));
  check(with<shop::Buy>("goodsId: 1001 dwBaseID: 702002"), with<logic::HeroRecord>("id: 7 nNowHp: 9"), with<Items>("all: true"));
  check(with<shop::Buy>("goodsId: 1001 useAtOnce: true"), with<logic::HeroRecord>("id: 7 pkValue: 9"),
        with<logic::HeroRecord>("id: 7 nNowHp: 9"));
  check(with<logic::stQueryCallBoss>("bEnterCall: false"), with<logic::RoleAppears>("id: 5 pType: 3"), with<logic::BossDrawn>("boss: 4"));
  check(with<logic::stQueryCallBoss>("bEnterCall: true"), with<logic::RoleAppears>("id: 5 pType: 1"),
        with<logic::RoleAppears>("id: 5 pType: 3"));
  check(with<equipment::UseItem>("i64ItemID: 5 count: 1"), with<Items>("items { i64ItemID: 6 dwCount: 4 }"),
        with<Items>("items { i64ItemID: 6 dwCount: 5 } items { i64ItemID: 5 dwCount: 0 }"));
  check(logic::BuyStamina(), with<logic::DailyTimes>("functions { id: 6 done: 1 }"), with<logic::DailyTimes>("rights { id: 6 done: 1 }"));
  check(with<activities::WelfareClaim>("kind: 1 index: 2"), with<activities::Welfare>("records { kind: 2 value: 60 }"),
        with<activities::Welfare>("records { kind: 2 } records { kind: 1 dwValue2: 4 }"));
  EXPECT_EQ(checked, 12);
}

TEST_F(Requests, TheAnswerToAPagesQuestionLeavesThePurchaseWaiting) {
  const Command purchase = commandOf<activities::ActivityClaim>(Direction::toServer);
  activities::ActivityDetail detail;
  detail.set_subid(7);
  for (const int answered : {7, 8}) {  // another page's doesn't matter
    SCOPED_TRACE(answered);
    activities::ActivityDetailRequest question;
    question.set_mainid(answered);
    send(question);
    activities::ActivityClaim buys;
    buys.set_mainid(7);
    send(buys);
    detail.set_subid(answered);
    tell(detail);
    EXPECT_TRUE(isAwaited(purchase));
    refuse({});
    EXPECT_FALSE(isAwaited(purchase)) << "a question isn't what is refused";
  }
}

// Others buy, too, where there is a limit for all, and each time what is left is told to everybody.
TEST_F(Requests, WhatWasOnItsWayBeforeTheServerHeardOfThePurchaseIsNews) {
  pass(10.5f);  // the client has asked for the time
  login::ServerTime time;
  time.set_milliseconds(1'800'000'000'000);
  tell(time);
  button->tap();
  tell(equipment::Grown());
  EXPECT_TRUE(button->waiting());
  pass(0.5f);
  tell(equipment::Grown());
  EXPECT_EQ(std::exchange(ended, {}), true);

  pass(1);
  button->tap();
  tell(equipment::Grown());
  pass(1.2f);
  EXPECT_EQ(ended, true) << "the line was quicker this time";
}

// As a server does that tells what has changed from time to time, or answers no questions.
TEST_F(Requests, OneMessageMayAnswerAPagesQuestionAndAPurchase) {
  activities::ActivityDetailRequest question;
  question.set_mainid(7);
  send(question);
  pass(1);
  button->onTap([this] {
    activities::ActivityClaim buys;
    buys.set_mainid(7);
    send(buys);
    whenEnded([this](bool answered) { ended = answered; });
  });
  button->tap();
  pass(1);
  activities::ActivityDetail detail;
  detail.set_subid(7);
  tell(detail);
  EXPECT_FALSE(ended) << "its own answer may follow, as late as it was sent";
  pass(2);
  EXPECT_EQ(ended, true);
  pass(4);
  EXPECT_FALSE(reads("没有回应"));
}

TEST_F(Requests, SilenceIsToldOnceAndOnlyOfWhatThePlayerHasTapped) {
  const auto isTold = [] { return reads("没有回应"); };
  send(logic::GrowInnerPower());  // by itself
  const NodeRef question(stage().addNew<Node>());
  question->onTap([] { send(activities::ActivityListRequest()); });
  question->tap();
  pass(5.2f);
  EXPECT_FALSE(isTold());

  const NodeRef other(stage().addNew<Node>());
  other->onTap([other] {
    send(logic::Reincarnate());
    other->remove();  // with its dialog
  });
  button->tap();
  pass(1);
  other->tap();
  pass(4.3f);
  EXPECT_TRUE(isTold());
  float seconds = 0;
  for (; isTold() && seconds < 10; seconds += 0.1f) pass(0.1f);
  EXPECT_LT(seconds, 5);
  pass(1);
  EXPECT_FALSE(isTold()) << "the second says no more";
}

TEST_F(Requests, AnotherThingCanBeAskedForMeanwhile) {
  const auto buy = [](int goods) {
    shop::Buy request;
    request.set_goodsid(goods);
    send(request);
  };
  buy(1), buy(2), buy(1);
  FrameReader frames;
  frames.add(client->receive());
  std::vector<int> bought;
  while (const std::optional<Frame> message = frames.next()) {
    shop::Buy request;
    if (message->command == commandOf<shop::Buy>(Direction::toServer) && request.ParseFromString(message->body))
      bought.push_back(request.goodsid());
  }
  EXPECT_THAT(bought, testing::ElementsAre(1, 2));
}

}  // namespace
