/*
 * Swipes through four pages in a view of 300 by 500 and checks which page then fills it. The
 * fixture records the tag of each tapped page and each reported turn. A test moves the finger,
 * lets time pass until the view has settled, and then compares these records.
 */
#include "engine/pages.h"

#include <gtest/gtest.h>

#include "scene.h"

namespace {

constexpr Rect place{100, 100, 300, 500};
constexpr Vec2 middle{250, 350};

struct Turning : testing::Test {
  Turning() {
    for (int tag = 0; tag < 4; ++tag) add(tag);
    pages.onTurn([this](int page) { turns.push_back(page); });
  }
  void add(int tag) {
    const Held<Node> page = make<Node>();
    page->setSize({place.width, place.height});
    page->tag = tag;
    page->onTap([this, tag] { taps.push_back(tag); });
    pages.append(page);
  }
  // Returns the page that fills the view.
  int shown() {
    taps.clear();
    tapAt({place.x + 1, place.y + 1});
    tapAt({place.right() - 1, place.top() - 1});
    // Taps near two opposite corners meet the same page only if it covers the view; a view left
    // between two pages gives -1.
    return taps.size() == 2 && taps[0] == taps[1] ? taps[0] : -1;
  }
  Pages& pages = addView<Pages>(stage(), place);
  std::vector<int> turns, taps;
};

TEST_F(Turning, SwipeTurnsOnePageAndReportsItAlsoWhenItIsTheSame) {
  flick(middle, {-60, 0}, 3);  // short and fast
  pass(1);
  EXPECT_EQ(shown(), 1);
  pull(middle, {-200, 0}, 60);  // slow, beyond the middle
  touchEnded(middle + Vec2{-200, 0});
  pass(1);
  EXPECT_EQ(shown(), 2);
  // A pull of 100 stays short of the middle at 150, so page 2 comes back and is reported a second
  // time.
  pull(middle, {-100, 0}, 60);  // slow, and not far enough
  touchEnded(middle + Vec2{-100, 0});
  pass(1);
  EXPECT_EQ(shown(), 2);
  flick(middle, {250, 0}, 2);  // as fast as possible
  pass(1);
  EXPECT_EQ(shown(), 1);
  EXPECT_EQ(turns, (std::vector{1, 2, 2, 1}));
}

TEST_F(Turning, ASecondFingerLeavesNothingBetweenTwoPages) {
  constexpr Vec2 far{-60, 0}, near{-10, 0};
  touchBegan(middle);
  touchMoved(middle + far);
  touchBegan(middle, 1);
  touchMoved(middle + near);
  touchEnded(middle + near);
  touchEnded(middle, 1);
  pass(1);
  EXPECT_EQ(shown(), 0);
}

TEST_F(Turning, EndsGiveAndComeBack) {
  for (int swipe = 0; swipe < 5; ++swipe) {
    flick(middle, {-200, 0});
    pass(1);
  }
  EXPECT_EQ(shown(), 3);
  EXPECT_EQ(pages.page(), 3);
}

TEST_F(Turning, GoesToAPageAndCanBeClosedToSwipes) {
  pages.setTouchable(false);
  pages.turnTo(2, 0);
  EXPECT_EQ(shown(), 2);
  flick(middle, {200, 0});
  pass(1);
  EXPECT_EQ(shown(), 2);
  pages.turnTo(0);
  pass(1);
  EXPECT_EQ(shown(), 0);
  // Neither the jump in zero seconds nor the refused swipe is reported, just the turn that took
  // time.
  EXPECT_EQ(turns, std::vector{0});
}

TEST_F(Turning, PagesComeAndGoWhileShown) {
  pages.turnTo(3, 0);
  pages.removeAt(3);
  EXPECT_EQ(shown(), 2);
  add(7);
  EXPECT_EQ(shown(), 2);
  flick(middle, {-200, 0});
  pass(1);
  EXPECT_EQ(shown(), 7);
  // A list with a thousand guilds only has three pages at a time, and builds them again around the one that the player has
  // reached.
  pages.onTurn([this](int) {
    pages.clear();
    for (const int tag : {10, 11, 12}) add(tag);
    // A turn in zero seconds isn't reported, so the handler doesn't set itself off again.
    pages.turnTo(1, 0);
  });
  flick(middle, {200, 0});
  pass(1);
  EXPECT_EQ(shown(), 11);
  pull(middle, {-100, 0});
  // The pages go while the finger still drags them, so lifting it has to work on an empty view.
  pages.clear();
  touchEnded(middle);
  pass(1);
  EXPECT_EQ(pages.count(), 0);
}

TEST_F(Turning, Upwards) {
  pages.setDirection(Scroll::Direction::vertical);
  flick(middle, {0, 200});
  pass(1);
  EXPECT_EQ(shown(), 1);
  turnWheel(middle, 1);
  pass(1);
  EXPECT_EQ(shown(), 0);
}

}  // namespace
