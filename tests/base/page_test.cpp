/*
 * Drives a small page through opening, tapping and closing, and checks what ends with it. The
 * page's timer and its listener feed counters outside it, so the tests can still see after the
 * closing whether something goes on running. Other tests cover the message layer, the count of
 * those who hide the HUD, missing widgets, and data that lasts as long as a login.
 */
#include "base/page.h"

#include "base/per_login.h"
#include "client.h"
#include "engine/action.h"

namespace {

int frames = 0, destroyed = 0;
Event<int> news;

class Sample : public Page {
 public:
  explicit Sample(std::string text = "") : Page("通用提示框"), text(std::move(text)) {
    every(everyFrame, [] { ++frames; });
    listen(news, [this](int number) { write(60456, std::to_string(number)); });
    onTap(27444, [this] {
      close();
      PushMsg(this->text);  // the page still exists, because the tap isn't over
    });
    hideHud();
  }
  ~Sample() override { ++destroyed; }

 private:
  std::string text;
};
Slot<Sample> sample;

class PageTest : public Client {};

TEST_F(PageTest, ExistsOnceAndTakesEverythingAlongWhenItCloses) {
  PushUI(sample.open("再见，勇士，愿你一路平安"));
  EXPECT_FALSE(sample.open("again"));
  EXPECT_EQ(findScreen("Sample"), &sample);
  EXPECT_EQ(findScreen("通用提示框"), &sample);
  EXPECT_FALSE(G_HudLayer().visible());
  news(42);
  EXPECT_EQ(text(60456), "42");
  pass(0.1f);
  // Held from outside, so that the test can see after the tap that the page's node is gone.
  const NodeRef root = sample.root();

  tap(27444);
  EXPECT_FALSE(sample);
  EXPECT_FALSE(shows(27444));
  EXPECT_TRUE(G_HudLayer().visible());
  // Sets the count back to 0, so that the next 0.1 seconds count only frames after the closing.
  const int before = std::exchange(frames, 0);
  EXPECT_GT(before, 3);
  news(43);
  pass(0.1f);
  EXPECT_EQ(frames, 0);
  EXPECT_EQ(destroyed, 1);
  EXPECT_FALSE(root);
  EXPECT_EQ(G_MsgLayer().children().size(), 1u);
  pass(4);
  EXPECT_EQ(G_MsgLayer().children().size(), 0u);
}

TEST_F(PageTest, WhatTheWayToAnotherMapHidesIsToldBehindIt) {
  PushMsg("重装使者胜利！");
  pass(1.5f);
  G_MsgLayer().setVisible(false);
  PushMsg("您已回到主城");
  pass(3);
  G_MsgLayer().setVisible(true);
  // The first message is now 6 seconds old, though 4.1 were enough to end one above. The 3 seconds
  // behind the hidden layer haven't used up its time.
  pass(1.5f);
  EXPECT_TRUE(reads("重装使者胜利！") && reads("您已回到主城"));
  pass(1);
  EXPECT_EQ(G_MsgLayer().children().size(), 0u);
}

TEST_F(PageTest, TheHudComesBackWithTheLastPageThatHidIt) {
  HideMainUI();
  sample.open();
  sample.close();
  EXPECT_FALSE(G_HudLayer().visible());
  ShowMainUI();
  EXPECT_TRUE(G_HudLayer().visible());
}

TEST_F(PageTest, AMissingWidgetIsReportedAndStopsNothing) {
  PushUI(sample.open());
  sample->write(1, "nobody reads this");
  sample->onTap(2, [] {});
  sample->list(3).clear();
  sample->hide({"no such widget"});
  ASSERT_EQ(problems.size(), 4u);
  EXPECT_THAT(problems.back(), testing::HasSubstr("no such widget: no such widget"));
  problems.clear();
}

TEST_F(PageTest, WhatRunsOnAMissingWidgetEndsWithThePage) {
  PushUI(sample.open());
  int ended = 0;
  // After 2 seconds only the first sequence has ended. The other would end at 3, but the page
  // closes before.
  for (const float seconds : {1, 3}) sample->widget("no such widget")->run(sequence({wait(seconds), call([&] { ++ended; })}));
  pass(2);
  EXPECT_EQ(ended, 1);
  sample.close();
  pass(2);
  EXPECT_EQ(ended, 1);
  problems.clear();
}

PerLogin<std::vector<int>> claims;

TEST_F(PageTest, WhatBelongsToTheLoginEndsWithIt) {
  claims->push_back(7);
  endLogin();
  EXPECT_TRUE(claims->empty());
}

}  // namespace
