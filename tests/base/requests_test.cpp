/*
 * Tests both ends of a request: the client, which sends it, holds back its repetition and decides
 * when it has ended, and the server's side, which deals with each number once. Most tests tap a
 * button, look at the frames that have arrived, let the test answer or keep silent, and move the
 * time on. A request ends with its answer, a refusal or about 5 seconds of silence. After silence
 * it is repeated under its old number, so an answer that comes later still counts.
 */
#include "base/requests.h"
#include "base/request_end.h"

#include "proto/activities.pb.h"
#include "proto/equipment.pb.h"
#include "proto/logic.pb.h"
#include "proto/login.pb.h"
#include "proto/shop.pb.h"
#include "state/growing.h"
#include "test_server.h"

namespace {

// Gives each test a button on the stage that asks for the same growth at every tap and notes how
// the request has ended. The helpers read arrivals(), which hands out each frame once, so each
// count covers what has come since the last look.
class Requests : public TestServer {
 protected:
  Requests() {
    button = NodeRef(stage().addNew<Node>());
    button->setSize({100, 100});
    button->setPosition(600, 300);
    button->onTap([this] { send(logic::GrowInnerPower()).whenEnded([this](bool answered) { ended = answered; }); });
  }
  int timesAsked() {
    return static_cast<int>(
        std::ranges::count(arrivals(), commandOf<logic::GrowInnerPower>(Direction::toServer), &Frame::command));
  }
  // Taps the button, and returns the number of its request.
  std::uint32_t sent() {
    button->tap();
    // Stays 0 if the tap has sent nothing. Otherwise the highest number belongs to the newest
    // request.
    std::uint32_t number = 0;
    for (const Frame& message : arrivals()) number = std::max(number, message.request);
    return number;
  }
  static equipment::Refused refusal() {
    constexpr int notEnough = 40006;
    equipment::Refused refused;
    refused.set_message(notEnough);
    return refused;
  }

  NodeRef button;
  // Empty until the request ends, then true for an answer and false for a refusal or silence.
  // Tests empty it again to see the next end.
  std::optional<bool> ended;
};

TEST_F(Requests, TheSameIsAskedForOnceUntilTheServerIsDoneOrSilentForLong) {
  struct Case {
    const char* what;
    // What whenEnded is to be told when this has happened.
    bool answers;
    std::function<void()> happens;
  };
  for (const auto& [what, answers, happens] :
       {Case{"the answer", true, [&] { answer<logic::GrowInnerPower>(logic::HeroRecord()); }},
        {"a refusal", false, [&] { answer<logic::GrowInnerPower>(refusal()); }},
        {"silence", false, [&] { pass(5); }}}) {
    SCOPED_TRACE(what);
    const std::uint32_t number = sent();
    EXPECT_TRUE(button->waiting());
    button->tap();
    send(logic::GrowInnerPower());  // the same request from elsewhere
    // Nothing has arrived since sent() looked, so neither the second tap nor the same request from
    // elsewhere has gone out.
    EXPECT_EQ(timesAsked(), 0);
    send(logic::Reincarnate());
    answer<logic::Reincarnate>(equipment::Grown());  // this answer looks the same, but belongs to another request
    if (answers) tell(equipment::Grown(), number);   // the price follows later
    // Without the request's number these could be news of anything, so neither the growth nor the
    // refusal ends the request.
    tell(equipment::Grown());
    tell(refusal());
    pass(1);
    EXPECT_TRUE(button->waiting()) << "none of this has ended it";
    EXPECT_EQ(ended, std::nullopt);

    happens();
    EXPECT_EQ(std::exchange(ended, {}), answers);
    // Long enough after the first tap that no second half of a double tap can follow, so the
    // button is free at once.
    pass(0.1f);
    EXPECT_FALSE(button->waiting());
    EXPECT_EQ(timesAsked(), 0) << "nothing is sent by itself";
    button->tap();
    EXPECT_EQ(timesAsked(), 1);
    answer<logic::GrowInnerPower>(equipment::Grown());
    EXPECT_TRUE(button->waiting()) << "a finger may be on its way for the second half of a double tap";
    pass(0.2f);
    EXPECT_FALSE(button->waiting());
    // The second request has set it as well, and the next case expects it empty.
    ended.reset();
  }
}

// After a silence, the server may still carry out the request. So the client repeats it under its old number, and the player
// doesn't pay twice.
TEST_F(Requests, SilenceEndsNothing) {
  std::optional<bool> late, isServed;
  // Asks while the news is being handled, because isLate() and isBeingServed() speak of the answer
  // at work at that moment.
  const Listening listening = hasGrown.listen([&](int, int) { late = isLate(), isServed = isBeingServed(); });
  bool isServedLater = false;
  const Timer later = every(everyFrame, [&] { isServedLater |= isBeingServed(); });
  const std::uint32_t first = sent();
  pass(5.2f);
  EXPECT_TRUE(reads("没有回应"));
  tell(logic::HeroRecord());  // the connection still works
  // The same number tells the server that this is the old request and no second one.
  EXPECT_EQ(sent(), first);
  pass(5.2f);
  EXPECT_EQ(std::exchange(ended, {}), false);
  // The callback has already been told false, and is now told true: silence is a provisional end
  // that a late answer corrects.
  answer<logic::GrowInnerPower>(equipment::Grown());
  EXPECT_EQ(late, false);
  EXPECT_EQ(isServed, true);
  EXPECT_FALSE(isServedLater) << "a timer answers nothing";
  EXPECT_EQ(ended, true);
  EXPECT_FALSE(reads("没有回应")) << "it has come";
  pass(0.2f);
  // Once answered, the next tap is a new request and needs a new number.
  EXPECT_GT(sent(), first);
}

TEST_F(Requests, AServerDealsWithEachNumberOnce) {
  std::optional<Answers> server;
  serveLocally("another", [&](std::unique_ptr<Stream> stream) { server.emplace(std::move(stream)); });
  const std::unique_ptr<Stream> line = connectTo("another", 0);
  // The server's end exists only after the connection has been taken up, and the handlers below
  // need it.
  pass(0.1f);
  int dealtWith = 0;
  std::function<void()> answer;
  server->on<logic::Reincarnate>([&](const auto&) { ++dealtWith, server->reply(equipment::Grown()); });
  // Keeps the reply back until the test calls answer(), as a server does that has to wait for
  // something else first.
  server->on<logic::GrowInnerPower>(
      [&](const auto&) { answer = server->later([&] { ++dealtWith, server->reply(equipment::Grown()); }); });
  const Command grown = commandOf<equipment::Grown>(Direction::toClient), done = commandOf<login::Done>(Direction::toClient);
  const auto heard = [&](std::uint32_t number) {
    std::vector<Command> heard;
    FrameReader frames;
    frames.add(line->receive());
    while (const std::optional<Frame> message = frames.next()) {
      // Every reply, including Done, has to carry the number of the request it belongs to.
      EXPECT_EQ(message->request, number);
      heard.push_back(message->command);
    }
    return heard;
  };
  // The request is passed only for its type. The frame has an empty body, so that the number alone
  // tells one request from another.
  const auto ask = [&]<class Request>(const Request&, std::uint32_t number) {
    line->send(frame(commandOf<Request>(Direction::toServer), "", number));
    pass(0.1f);
    return heard(number);
  };
  using testing::ElementsAre, testing::IsEmpty;
  EXPECT_THAT(ask(logic::Reincarnate(), 2), ElementsAre(grown, done));
  EXPECT_THAT(ask(logic::Reincarnate(), 2), ElementsAre(done));
  // Number 1 comes after 2 and is still carried out, so the server can't just compare with the
  // highest number it has seen.
  EXPECT_THAT(ask(logic::Reincarnate(), 1), ElementsAre(grown, done)) << "it was lost on its way";
  EXPECT_THAT(ask(logic::GrowInnerPower(), 3), IsEmpty());
  EXPECT_THAT(ask(logic::GrowInnerPower(), 3), IsEmpty()) << "the server is still at work on it";
  answer();
  EXPECT_THAT(heard(3), ElementsAre(grown, done));
  // Once each for the numbers 2, 1 and 3. The repetitions of 2 and 3 add nothing.
  EXPECT_EQ(dealtWith, 3);
}

TEST_F(Requests, WhatUsesSomethingUpIsSeenBeforeItsButtonAsksAgain) {
  shop::Buy purchase;
  purchase.set_goodsid(1);
  const struct {
    const char* what;
    int ingots;
    std::function<void()> ask;
    // The growth that leaves 100 ingots may be asked for again after 0.15 seconds. The one that
    // lowers them to 90 may not. By the third row the hero already has 90, so a purchase holds its
    // button back even without a drop.
    int sent;  // requests after a slow double tap
  } cases[] = {{"a step of growth", 100, [] { send(logic::GrowInnerPower()); }, 2},
               {"a step that takes ingots", 90, [] { send(logic::GrowInnerPower()); }, 1},
               {"a purchase", 90, [&] { send(purchase); }, 1}};
  logic::HeroRecord hero;
  hero.set_id(7);
  hero.set_dwzhugold(100);
  tell(hero);
  const auto timesSent = [this] {
    // Frames that aren't requests have the number 0.
    return std::ranges::count_if(arrivals(), [](const Frame& message) { return message.request != 0; });
  };
  const auto answerIt = [&] { answer<logic::GrowInnerPower>(equipment::Grown()), answer<shop::Buy>(equipment::Items()); };
  for (const auto& [what, ingots, ask, sent] : cases) {
    SCOPED_TRACE(what);
    button->onTap(ask);
    // The second tap goes to this point of the screen instead of to the button, as a finger does.
    const Vec2 finger = button->screenPoint(button->centre());
    tap(*button);
    hero.set_dwzhugold(ingots);
    tell(hero);
    answerIt();
    pass(0.15f);
    touch(finger);
    EXPECT_EQ(timesSent(), sent);
    answerIt();
    pass(0.5f);
    touch(finger);
    EXPECT_EQ(timesSent(), 1) << "he means it";
    answerIt();
    // Lets the button's wait run out, so that the next row starts with a free one.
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
    else PushUI(NodeRef(*make<Node>()));  // the window opens by itself
    answer<logic::GrowInnerPower>(equipment::Grown());
    // The answer is late only if the player himself has tapped something else. A window that opens
    // by itself doesn't count as turning away.
    EXPECT_EQ(late, turns);
  }
  button->tap();
  pass(0.5f);
  other->tap();
  pass(0.5f);
  // Asking again sends no second request, but shows that the answer is wanted after all.
  send(logic::GrowInnerPower());  // from another window
  answer<logic::GrowInnerPower>(equipment::Grown());
  EXPECT_EQ(late, false);
}

// For example, the player buys something, and opens the same dialog again before the purchase has been answered.
TEST_F(Requests, WhoComesBackToTheSameReadsThatItIsStillOnItsWay) {
  button->tap();
  const NodeRef other(stage().addNew<Node>());
  other->onTap([] { send(logic::GrowInnerPower()); });
  other->tap();
  EXPECT_EQ(timesAsked(), 1) << "the same button, drawn anew beneath his finger";
  const NodeRef opener(stage().addNew<Node>());
  opener->onTap([] { PushUI(NodeRef(*make<Node>())); });
  pass(0.5f);
  opener->tap();
  // Opening a window asks for nothing, so there is no reason to complain yet.
  EXPECT_FALSE(reads("频繁"));
  other->tap();
  EXPECT_EQ(timesAsked(), 0) << "it may cost more than he has read";
  EXPECT_TRUE(reads("频繁"));
}

TEST_F(Requests, AServerThatNeverSaysDoneIsToldSo) {
  // The reply has the request's number, but no Done follows it.
  tell(equipment::Grown(), sent());
  pass(5);
  EXPECT_THAT(std::exchange(problems, {}), testing::ElementsAre(testing::HasSubstr("never says Done")));
}

TEST_F(Requests, SilenceIsToldOnceAndOnlyOfWhatThePlayerHasTapped) {
  const auto isTold = [] { return reads("没有回应"); };
  // Sent without a tap and marked as such, so its silence bothers nobody.
  send(logic::GrowInnerPower()).whenEnded([](bool) {}).byItself();
  const NodeRef question(stage().addNew<Node>());
  question->onTap([] { send(activities::ActivityListRequest()); });
  question->tap();
  pass(5.2f);
  EXPECT_FALSE(isTold());

  const NodeRef other(stage().addNew<Node>());
  other->onTap([other] {
    send(logic::Reincarnate());
    other->remove();  // the button disappears together with its dialog
  });
  button->tap();
  pass(1);
  other->tap();
  // The first request is now 5.3 seconds old and the second 4.3, so only the first has been silent
  // for too long.
  pass(4.3f);
  EXPECT_TRUE(isTold());
  float seconds = 0;
  // Waits for the text to vanish, with a bound of 10 seconds so that the test ends in any case.
  // The second silence falls due meanwhile and must not prolong it.
  for (; isTold() && seconds < 10; seconds += 0.1f) pass(0.1f);
  EXPECT_LT(seconds, 5);
  pass(1);
  EXPECT_FALSE(isTold()) << "the second says no more";
}

TEST_F(Requests, SilenceIsToldAlsoOfWhatAPageGoesOnWithByItself) {
  send(logic::GrowInnerPower()).whenEnded([](bool) {});
  pass(5.2f);
  EXPECT_TRUE(reads("没有回应"));
}

TEST_F(Requests, AnotherThingCanBeAskedForMeanwhile) {
  const auto buy = [](int goods) {
    shop::Buy request;
    request.set_goodsid(goods);
    send(request);
  };
  buy(1);
  buy(2);
  buy(1);
  std::vector<int> bought;
  for (const Frame& message : arrivals()) {
    shop::Buy request;
    if (message.command == commandOf<shop::Buy>(Direction::toServer) && request.ParseFromString(message.body))
      bought.push_back(request.goodsid());
  }
  // The third purchase is the same as the first, which is still unanswered, and stays at home.
  // Other goods make another request, although the command is the same.
  EXPECT_THAT(bought, testing::ElementsAre(1, 2));
}

}  // namespace
