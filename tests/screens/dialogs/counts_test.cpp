/*
 * Tests the dialogs in which a count is chosen by buttons or by dragging a knob, and the chooser
 * they are built around. The shared fixture drags the knob and records in told what a dialog
 * reports, so a test can check both the shown texts and the calls. The dialogs differ in how they
 * treat a drag: one rounds to the nearest count and ignores what lies beyond the track, the other
 * rounds down and keeps to its bounds. Widgets are found by number or by tag.
 */
#include "base/colours.h"
#include "client.h"
#include "screens/dialogs.h"
#include "screens/kit/count_chooser.h"
#include "state/battle_pass.h"
#include "world/roles.h"

namespace {

using testing::ElementsAre;

class Counts : public Client {
 protected:
  // Drags the knob to a part of the track's length.
  void drag(int knob, int track, float share) {
    // The share is of the track's width and may be below 0 or above 1, which puts the finger
    // outside the track.
    const NodeRef handle = shown(knob), way = shown(track);
    ASSERT_TRUE(handle && way);
    touchBegan(handle->screenPoint(handle->centre()));
    const Vec2 goal = way->screenPoint({way->size().width * share, way->size().height / 2});
    touchMoved(goal);
    touchEnded(goal);
  }
  static void giveHero(int ingots) {
    const auto hero = std::make_shared<HeroRecord>();
    // The record and the pool need the same id, as the hero is the role listed under heroId.
    hero->id = PlayerPool.heroId = 1;
    hero->dwZhuGold = ingots;
    PlayerPool.playerList[1] = hero;
  }

  std::vector<int> told;
  std::function<void(int)> tell = [this](int count) { told.push_back(count); };
};

class BuyDialog : public Counts {
 protected:
  static constexpr int minus = 25921, plus = 32917, track = 26546, knob = 23693, count = 13980, total = 22071, arrow = 60445,
                       ok = 32626;
  // Looks for the colour in the label's markup, because the plain text doesn't carry it.
  void expect(const char* chosen, const char* price, std::string_view colour) {
    EXPECT_EQ(text(count), chosen);
    EXPECT_EQ(text(total), price);
    EXPECT_NE(shown(total)->find<Label>(total)->markup().find(colour), std::string::npos) << price;
  }
};

TEST_F(BuyDialog, ShowsInRedWhatTheHeroCantPay) {
  giveHero(400);
  PushUI(UI_CommonBuyTipBox("", {.maxCount = 10, .unitCost = 50, .onOk = tell, .defaultCount = 10}));
  EXPECT_FALSE(shows(arrow));
  expect("10", "500", COLOR_RICH::Red);
  tap(minus);
  expect("9", "450", COLOR_RICH::Red);
  // Eight steps from 9 lead to 1, whose price of 50 is within the hero's 400. Of the two taps
  // after that, the first reaches 0 and the second changes nothing.
  for (int i = 0; i < 8; ++i) tap(minus);
  expect("1", "50", COLOR_RICH::PaleGold);
  tap(minus);
  tap(minus);
  expect("0", "0", COLOR_RICH::PaleGold);
  tap(ok);
  EXPECT_THAT(told, ElementsAre(0));
  EXPECT_FALSE(shows(ok));
}

TEST_F(BuyDialog, TakesTheNearestCountAndNothingBeyondTheTrack) {
  PushUI(UI_CommonBuyTipBox("", {.maxCount = 4}));
  // 0.4 of 4 is 1.6, which becomes 2. The next drag ends beyond the track and leaves that 2 as it
  // was.
  drag(knob, track, 0.4f);
  EXPECT_EQ(text(count), "2");
  drag(knob, track, 1.2f);
  EXPECT_EQ(text(count), "2");
}

TEST_F(BuyDialog, LeavesTheComparisonToItsCaller) {
  PushUI(UI_CommonBuyTipBox("", {.maxCount = 3, .onChange = tell, .defaultCount = 3}));
  EXPECT_TRUE(shows(arrow) && !shows(count));
  tap(minus);
  tap(plus);
  tap(plus);
  // The third tap finds the count already at its maximum of 3, so nothing has changed and nothing
  // is told.
  EXPECT_THAT(told, ElementsAre(2, 3));
}

class SlideDialog : public Counts {
 protected:
  static constexpr int plus = 11440, track = 18639, knob = 9334, count = 21214, total = 58316, buy = 31451, cancel = 8016;
};

TEST_F(SlideDialog, RoundsDownAndStaysWithinItsBounds) {
  PushUI(UI_CommonSlideTipBox("门票", {.unitPrice = 30, .maxCount = 5, .onOk = tell}));
  EXPECT_EQ(text(count), "数量：1");
  // 0.9 of 5 is 4.5 and gives 4. Shares outside the track end at 5 or at 1, the lowest count. The
  // full track comes last, so that the total below is 5 times 30.
  for (const auto& [share, chosen] : {std::pair(0.9f, "4"), {1.5f, "5"}, {-0.5f, "1"}, {1.f, "5"}}) {
    drag(knob, track, share);
    EXPECT_EQ(text(count), std::string("数量：") + chosen);
  }
  EXPECT_EQ(text(total), "150");
  tap(cancel);
  EXPECT_TRUE(told.empty());

  PushUI(UI_CommonSlideTipBox("门票", {.maxCount = 5, .onOk = tell}));
  // Both taps of the pair must count, from 1 to 3. Since the cancelled dialog told nothing, 3 is
  // the only entry.
  doubleTap(plus);
  tap(buy);
  EXPECT_THAT(told, ElementsAre(3));
}

TEST_F(SlideDialog, SellsNothingWhereNothingIsToBeHad) {
  PushUI(UI_CommonSlideTipBox("门票", {.maxCount = 0, .onOk = tell}));
  EXPECT_EQ(text(count), "数量：0");
  tap(plus);
  // With a maximum of 0 the button neither tells a count nor closes the dialog.
  tap(buy);
  EXPECT_TRUE(told.empty());
  EXPECT_TRUE(shows(buy));
}

TEST_F(SlideDialog, SellsLevelsOfTheBattlePassForItsPoints) {
  DragonWarfareInfo->curjifen = 250;
  PushUI(UI_CommonSlideTipBox("", {.unitPrice = 100, .maxCount = 9, .level = 12}));
  // The count begins at 1, so this makes 2 levels, from 12 to 14, for 200 of the 250 points. The
  // third level raises the price to 300, which he can't pay, and it turns red.
  tap(plus);
  EXPECT_EQ(text(Tag("offer")), "购买2级，升至14级");
  EXPECT_EQ(shown(Tag("points needed"))->find<Label>("points needed")->markup().find(COLOR_RICH::Red), std::string::npos);
  tap(plus);
  EXPECT_EQ(text(Tag("offer")), "购买3级，升至15级");
  EXPECT_EQ(text(Tag("points needed")), "消耗战令积分：300");
  EXPECT_NE(shown(Tag("points needed"))->find<Label>("points needed")->markup().find(COLOR_RICH::Red), std::string::npos);
  EXPECT_EQ(text(Tag("points left")), "当前剩余积分：250");
  EXPECT_FALSE(shows(count));
}

class HeldButtons : public Counts {
 protected:
  struct Dialog : Page {
    // The chooser is a member with its own initializer, so it exists by the time this body offers
    // it the highest count.
    explicit Dialog(int most) : Page("通用购买二级面板") { chooser.offer(most); }
    static constexpr CountForm form{
        .minus = 44564, .plus = 11440, .track = 18639, .knob = 9334, .fill = 15177, .cutFill = true, .snaps = true};
    CountChooser chooser{*this, form, [](int) {}};
  };
  // Returns the count after the release, so a step made by letting go is included.
  int hold(Dialog& dialog, int button, float seconds) {
    const NodeRef widget = shown(button);
    const Vec2 middle = widget->screenPoint(widget->centre());
    touchBegan(middle);
    pass(seconds);
    touchEnded(middle);
    return dialog.chooser.count();
  }
};

TEST_F(HeldButtons, GoOnByTens) {
  constexpr Tag minus = "minus", plus = "plus";
  Dialog dialog(1000);
  PushUI(dialog.root());
  EXPECT_EQ(hold(dialog, plus, 0.5f), 2);
  // The gain of 21 is one single step and two of ten. Holding longer stops at the bounds, at 1 or
  // at 35, even where a full ten would lead past them.
  EXPECT_EQ(hold(dialog, plus, 0.85f), 23);
  EXPECT_EQ(hold(dialog, minus, 3), 1);
  dialog.chooser.offer(35);
  EXPECT_EQ(hold(dialog, plus, 3), 35);
}

TEST_F(HeldButtons, AreJoinedByAKnobThatStopsAtTheNumber) {
  Dialog dialog(5);
  PushUI(dialog.root());
  // Half of 5 is 2.5 and gives 2, and the knob then stands at two fifths of the track, not where
  // the finger left it. A share of 0 still gives 1, at one fifth.
  for (const auto& [share, count] : {std::pair(0.5f, 2), {0, 1}}) {
    drag(Dialog::form.knob, Dialog::form.track, share);
    EXPECT_EQ(dialog.chooser.count(), count);
    EXPECT_FLOAT_EQ(shown(Dialog::form.knob)->position().x, shown(Dialog::form.track)->size().width * count / 5);
  }
}

TEST_F(HeldButtons, CountNothingWhenTheFingerSlidesOff) {
  constexpr Tag plus = "plus";
  Dialog dialog(1000);
  PushUI(dialog.root());
  const Vec2 middle = shown(plus)->screenPoint(shown(plus)->centre()), away = middle + Vec2{0, 200};
  // No time passes during the touch, so no repeating begins, and a press that ends off the button
  // must leave the count at 1.
  touchBegan(middle);
  touchMoved(away);
  touchEnded(away);
  EXPECT_EQ(dialog.chooser.count(), 1);
}

}  // namespace
