// A tap means what the player saw. The second tap of a double tap, and a tap that was already under way, don't reach widgets that
// have just appeared.
#include "base/layout.h"
#include "base/local_data.h"
#include "client.h"
#include "engine/list.h"
#include "screens/dialogs.h"
#include "screens/settings.h"

namespace {

int answered = 0;

class Question : public Page {
 public:
  explicit Question(std::function<void()> next = {}) : Page("通用提示框") {
    onTap("yes", [this, next] {
      ++answered;
      close();
      if (next) next();
    });
  }
};
struct First : Question {
  using Question::Question;
};
struct Second : Question {};
struct FullPage : Page {
  FullPage() : Page("通用提示框") { hideHud(); }
};
// Two pages whose close buttons have different tags.
struct Tasks : Page {
  Tasks() : Page("每日任务") {
    onTap("close", [this] { close(); });
  }
};
struct Letters : Page {
  Letters() : Page("邮件") {
    onTap("close", [this] { close(); });
  }
};
Slot<Tasks> tasks;
Slot<Letters> letters;
Slot<FullPage> page;
Slot<First> first;
Slot<Second> second;

class Taps : public Client {
 protected:
  ~Taps() override { answered = 0; }
  static Vec2 yes() { return first.root()->find("yes")->screenPoint({40, 20}); }
};

TEST_F(Taps, ADoubleTapAnswersOneQuestion) {
  PushUI(first.open([] { PushUI(second.open()); }));
  doubleTap("yes");
  EXPECT_EQ(answered, 1) << "the next question has opened under the finger";
  tap(Tag("yes"));
  EXPECT_EQ(answered, 2);

  PushUI(second.open());
  PushUI(first.open());
  doubleTap("yes");
  EXPECT_EQ(answered, 3) << "the other question lay beneath";
  EXPECT_TRUE(second);
  tap(Tag("yes"));
  EXPECT_EQ(answered, 4);
}

// The buttons of both dialogs have the same name, like the close buttons of pages.
TEST_F(Taps, ASlowDoubleTapAnswersOneQuestionToo) {
  const auto tapSlowly = [] {
    const Vec2 place = yes();
    pass(0.5f);
    touch(place);
    pass(0.35f);
    touch(place);
  };
  PushUI(second.open());
  PushUI(first.open());
  tapSlowly();
  EXPECT_EQ(answered, 1) << "the other question lay beneath";
  second.close();

  PushUI(first.open([] { PushUI(second.open()); }));
  tapSlowly();
  EXPECT_EQ(answered, 2) << "the next question has opened under the finger";
  EXPECT_TRUE(second);
}

TEST_F(Taps, AWindowThatOpensByItselfWaitsUntilItIsSeen) {
  PushUI(first.open());
  pass(0.1f);
  touch(yes());
  EXPECT_EQ(answered, 0);
  pass(0.35f);
  touch(yes());
  EXPECT_EQ(answered, 1);
}

// With four frames per second or fewer, a tap is handled long after it was made.
TEST_F(Taps, ADoubleTapAnswersOneQuestionOnASlowDeviceToo) {
  for (const float frame : {0.1f, 0.25f, 0.45f}) {
    const auto pictures = [frame](int count) {
      while (count--) passFrame(frame);
    };
    answered = 0;
    PushUI(second.open());
    PushUI(first.open());
    pictures(8);
    const Vec2 place = yes();
    touch(place);
    pictures(1);
    touchBegan(place);  // the finger touches during one frame and leaves during the next
    pictures(1);
    touchEnded(place);
    EXPECT_EQ(answered, 1) << frame;
    pictures(8);
    touch(place);
    EXPECT_EQ(answered, 2) << frame << ": he has read the other one";
    second.close();
  }
}

// The player only sees the effect of his first tap when the next frame has been drawn, which may take long.
TEST_F(Taps, ADoubleTapReachesNothingThatWasUncoveredByASlowPicture) {
  PushUI(second.open());
  PushUI(first.open());
  pass(1);
  const Vec2 place = yes();
  touch(place);
  passFrame(1 / 60.f);
  passFrame(0.35f);
  pass(0.1f);
  touchBegan(place);
  pass(0.3f);  // a slow finger
  touchEnded(place);
  EXPECT_EQ(answered, 1);
  pass(0.5f);
  touch(place);
  EXPECT_EQ(answered, 2);
}

// No window opens or closes here: a part of a page replaces another one.
TEST_F(Taps, ADoubleTapDoesntReachWhatHasTakenTheButtonsPlace) {
  PushUI(first.open());
  const NodeRef before = first.root()->find("yes"), after = first.root()->find("no");
  int tapped = 0;
  after->setPosition(before->position());
  after->setVisible(false);
  before->onTap([=] {
    before->setVisible(false);
    after->setVisible(true);
  });
  after->onTap([&tapped] { ++tapped; });
  pass(0.5f);
  const Vec2 place = yes();
  touch(place);
  for (const float gap : {0.1f, 0.25f}) {
    pass(gap);
    touch(place);
    EXPECT_EQ(tapped, 0);
  }
  pass(0.1f);
  touch(place);
  EXPECT_EQ(tapped, 1);
  pass(0.1f);
  touch(place);
  EXPECT_EQ(tapped, 2) << "who taps the same again means it";
}

// Otherwise, the second tap would undo the first one.
TEST_F(Taps, ADoubleTapTicksABox) {
  PushUI(UI_Seting_Main());
  for (const char* chosen : {"1", "0"}) {
    doubleTap("silent");
    EXPECT_EQ(Load_Local_Data(0, "silent"), chosen);
  }
  bool ticked = false;
  PushUI(UI_CommonTipBox4("不再询问？", {.onCheck = [&ticked](bool now) { ticked = now; }}));
  doubleTap("silence");
  EXPECT_TRUE(ticked);
}

TEST_F(Taps, ADoubleTapOnTheWordsBesideABoxTicksItOnce) {
  write("layouts/test.xml", R"(<layouts><layout name="test" w="400" h="60"><row>
    <check name="box" w="48" h="48"/><text name="words" w="200" h="48">不再询问</text></row></layout></layouts>)");
  addUpdates(folder);
  const Held<Node> page = LoadUI("test");
  int ticks = 0;
  page->find("box")->onTap([&ticks] { ++ticks; });
  PushUI(page);
  doubleTap("words");
  EXPECT_EQ(ticks, 1);
}

TEST_F(Taps, WhoMissesAButtonHitsItWithTheNextTap) {
  PushUI(first.open());
  pass(0.5f);
  const NodeRef button = first.root()->find("yes");
  touch(button->screenPoint({-5, 20}));  // beside the button, on the dialog
  pass(0.1f);
  touch(button->screenPoint({15, 20}));
  EXPECT_EQ(answered, 1);
}

TEST_F(Taps, APileOfPagesIsClosedAsFastAsTheyCanBeSeen) {
  PushUI(tasks.open());
  PushUI(letters.open());
  pass(0.5f);
  const NodeRef button = letters.root()->find("close");
  const Vec2 place = button->screenPoint(button->centre());
  touch(place);
  EXPECT_FALSE(letters);
  pass(0.3f);
  touch(place);
  EXPECT_FALSE(tasks);
}

TEST_F(Taps, WhoHoldsOrDragsMeansIt) {
  PushUI(first.open());
  int held = 0;
  first.root()->find("no")->onTouch([&](Node&, const Touch& touch) { held += touch.phase == Phase::began; });
  const Vec2 no = first.root()->find("no")->screenPoint({40, 20});
  touchBegan(no);
  pass(0.1f);
  EXPECT_EQ(held, 0);
  pass(0.35f);
  EXPECT_EQ(held, 1);
  touchEnded(no);
  first.close();

  PushUI(first.open());
  const Vec2 place = yes();
  List& list = first.root()->addNew<List>();
  list.setAnchor({0, 0});
  list.setSize(designSize);
  list.setContentSize({designSize.width, 3000});
  touchBegan(place);
  for (int step = 1; step <= 5; ++step) {
    touchMoved(place + Vec2{0, 20.f * step});
    pass(1 / 60.f);
  }
  EXPECT_FALSE(list.atStart());
  touchEnded(place + Vec2{0, 100});
}

TEST_F(Taps, WhatGoesBeneathAWindowDoesntConcernIt) {
  PushUI(second.open());
  PushUI(first.open());
  pass(0.45f);
  second.close();
  touch(yes());
  EXPECT_EQ(answered, 1);
}

TEST_F(Taps, AWayToWhatLiesBeneathBringsItToLight) {
  PushUI(page.open());
  PushUI(second.open());
  PushUI(first.open([] { PushUI(page.open()); }));
  tap(Tag("yes"));
  EXPECT_TRUE(page);
  EXPECT_FALSE(second) << "it lay over the page";

  PushUI(second.open());
  page.close();
  PushUI(page.open());
  PushUI(first.open([] { PushUI(second.open()); }));
  tap(Tag("yes"));
  EXPECT_TRUE(page) << "a window stands above pages";
  EXPECT_EQ(G_UILayer().children().back(), Held<Node>(second.root().get()));

  PushUI(page.open());
  EXPECT_TRUE(second) << "nobody has tapped";
}

}  // namespace
