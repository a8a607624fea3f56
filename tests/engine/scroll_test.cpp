/*
 * Drives scroll views and a clipping node with simulated fingers and wheel steps, frame by frame.
 * The fixture fills the content with one button and collects the phases it hears, which tell
 * whether a touch stayed a press or became a drag. For content larger than the view of 300 by 500,
 * the vertical offset runs from 500 minus the content's height at the start up to 0 at the end,
 * and the horizontal one from 0 down to 300 minus its width. For 2000 units, that is -1500 to 0
 * and 0 to -1700.
 */
#include "engine/scroll.h"

#include <gtest/gtest.h>

#include "scene.h"

namespace {

constexpr Rect place{100, 100, 300, 500};
constexpr Vec2 middle{250, 350};
constexpr auto vertical = Scroll::Direction::vertical, horizontal = Scroll::Direction::horizontal;

// A scroll view with a button that covers its whole content.
struct Fixture : testing::Test {
  Scroll& add(Node& parent, Scroll::Direction direction, Size content) {
    Scroll& scroll = addView<Scroll>(parent, place);
    scroll.setDirection(direction);
    scroll.setContentSize(content);
    Node& button = scroll.content().addNew<Node>();
    button.setAnchor({0, 0});
    button.setSize(content);
    button.onTouch([this](Node&, const Touch& touch) { phases.push_back(touch.phase); });
    return scroll;
  }
  std::vector<Phase> phases;
};
using Scrolling = Fixture;

TEST_F(Scrolling, FollowsTheFingerAndCancelsThePress) {
  Scroll& scroll = add(stage(), vertical, {300, 2000});
  EXPECT_EQ(scroll.offset(), -1500);
  pull(middle, {3, 7});
  touchEnded(middle + Vec2{3, 7});
  EXPECT_EQ(phases.back(), Phase::ended);
  EXPECT_EQ(scroll.offset(), -1500);
  pull(middle, {0, 100});
  EXPECT_EQ(phases.back(), Phase::cancelled);
  EXPECT_NEAR(scroll.offset(), -1400, 10);
  const float before = scroll.offset();
  touchMoved(middle);
  // Once the drag is on, the content follows the finger exactly, so going back by 100 takes off
  // exactly 100.
  EXPECT_EQ(scroll.offset(), before - 100);
  touchEnded(middle);
  EXPECT_EQ(phases.back(), Phase::cancelled);
}

TEST_F(Scrolling, GlidesOnAndComesToRest) {
  Scroll& scroll = add(stage(), vertical, {300, 20000});
  flick(middle, {0, 200});
  const float released = scroll.offset();
  pass(0.1f);
  EXPECT_GT(scroll.offset(), released + 100);
  pass(5);
  const float rested = scroll.offset();
  pass(1);
  EXPECT_EQ(scroll.offset(), rested);
  EXPECT_EQ(rested, std::round(rested));
}

TEST_F(Scrolling, FingerOnAGlidingContentHoldsItAndPressesNothing) {
  Scroll& scroll = add(stage(), vertical, {300, 20000});
  flick(middle, {0, 200});
  pass(0.1f);
  phases.clear();
  const float before = scroll.offset();
  // This tap is used up by stopping the glide, so the button hears nothing of it. The next one
  // finds the content at rest and presses.
  tapAt(middle);
  pass(1);
  EXPECT_EQ(phases.size(), 0u);
  EXPECT_NEAR(scroll.offset(), before, 1);
  tapAt(middle);
  EXPECT_EQ(phases.back(), Phase::ended);
}

TEST_F(Scrolling, StaysWithTheFingerThatDragsWhenOthersLift) {
  Scroll& scroll = add(stage(), vertical, {300, 20000});
  touchBegan(middle, 1);  // a thumb that rests there
  pull(middle, {0, 200});
  touchBegan(middle, 2);
  const float held = scroll.offset();
  // Finger 0 drags; one of these was down before it and the other came later. Lifting either must
  // neither end the drag nor let the content glide.
  for (const int other : {1, 2}) {
    touchEnded(middle, other);
    pass(0.5f);
    EXPECT_EQ(scroll.offset(), held) << other;
  }
  EXPECT_NE(phases.back(), Phase::ended);
}

TEST_F(Scrolling, GivesAtItsEndsAndComesBack) {
  for (const Scroll::Direction direction : {vertical, horizontal}) {
    Scroll& scroll = add(stage(), direction, {2000, 2000});
    const Vec2 way = direction == vertical ? Vec2{0, -150} : Vec2{150, 0};
    const float start = scroll.offset();
    pull(middle, way);
    // Beyond its end the content gives by about a third of the finger's way, 50 for 150.
    EXPECT_NEAR(std::abs(scroll.offset() - start), 50, 10);
    touchEnded(middle + way);
    pass(1);
    EXPECT_EQ(scroll.offset(), start);

    // Begins 100 units inside, at -1400 or -100, so that the flick of 300 crosses the start.
    scroll.setOffset(start + (start < 0 ? 100 : -100));
    flick(middle, way * 2);  // so fast that it glides beyond the end
    float furthest = 0;
    for (int frame = 0; frame < 120; ++frame) {
      passFrame(1 / 60.f);
      furthest = std::max(furthest, std::abs(scroll.offset() - start));
    }
    EXPECT_GT(furthest, 10);
    EXPECT_LT(furthest, 250);
    EXPECT_EQ(scroll.offset(), start);
    scroll.remove();
  }
}

TEST_F(Scrolling, NestedOnesGoTheirOwnWays) {
  Scroll& outer = add(stage(), vertical, {300, 2000});
  Scroll& inner = add(outer.content(), horizontal, {2000, 500});
  // Here the inner view covers 1500 to 2000 of the outer content, exactly the part that shows at
  // offset -1500, so the middle lies on both.
  inner.setPosition(0, 1500);
  flick(middle, {-100, 20});
  EXPECT_LT(inner.offset(), -80);
  EXPECT_EQ(outer.offset(), -1500);
  pass(5);
  const float before = inner.offset();
  flick(middle, {20, 100});
  EXPECT_EQ(inner.offset(), before);
  EXPECT_GT(outer.offset(), -1420);

  // A view with nothing to scroll leaves the finger to the view around it.
  pass(5);
  outer.toStart();
  inner.setDirection(vertical);
  inner.setContentSize({300, 100});
  flick(middle, {0, 100});
  EXPECT_GT(outer.offset(), -1420);
}

TEST_F(Scrolling, WithoutTouchItStandsStillAndItsButtonsWork) {
  Scroll& scroll = add(stage(), vertical, {300, 2000});
  scroll.setTouchable(false);
  flick(middle, {0, 100});
  turnWheel(middle, -3);
  pass(1);
  EXPECT_EQ(scroll.offset(), -1500);
  // No drag has begun, so the button hears an ordinary end although the finger moved by 100.
  EXPECT_EQ(phases.back(), Phase::ended);
}

TEST_F(Scrolling, JumpsAtOnceOrInTime) {
  struct Case {
    std::function<void(Scroll&, float seconds)> jump;
    float vertical, horizontal;  // the expected offsets
  };
  const std::vector<Case> cases{
      {[](Scroll& scroll, float seconds) { scroll.toEnd(seconds); }, 0, -1700},
      {[](Scroll& scroll, float seconds) { scroll.setOffset(-300, seconds); }, -300, -300},
      {[](Scroll& scroll, float seconds) { scroll.setOffset(-9000, seconds); }, -1500, -1700},
      {[](Scroll& scroll, float seconds) { scroll.toStart(seconds); }, -1500, 0},
  };
  for (const Scroll::Direction direction : {vertical, horizontal})
    for (const float seconds : {0.f, 5.f}) {
      Scroll& scroll = add(stage(), direction, {100, 100});
      scroll.setContentSize({2000, 2000});
      for (const Case& wanted : cases) {
        const float before = scroll.offset(), after = direction == vertical ? wanted.vertical : wanted.horizontal;
        wanted.jump(scroll, seconds);
        // In the vertical rounds, -9000 has already been held at the start, -1500. Then toStart
        // has no way to go, and the share would divide by zero.
        if (seconds > 0 && before != after) {
          EXPECT_EQ(scroll.offset(), before);
          pass(2.5f);
          const float share = (scroll.offset() - before) / (after - before);
          // After half of the time, far more than half of the way is done, because the movement
          // slows down towards its end.
          EXPECT_GT(share, 0.7f);
          EXPECT_LT(share, 0.99f);
          pass(2.6f);
        }
        EXPECT_EQ(scroll.offset(), after);
      }
      EXPECT_TRUE(scroll.atStart());
      EXPECT_FALSE(scroll.atEnd());
      scroll.remove();
    }
}

TEST_F(Scrolling, StaysInContentThatShrinks) {
  Scroll& scroll = add(stage(), vertical, {300, 2000});
  scroll.toEnd();
  scroll.setContentSize({300, 700});
  EXPECT_EQ(scroll.offset(), 0);
  scroll.setContentSize({300, 2000});
  // This movement is still under way when the content shrinks, and must come to rest within the
  // new range of -200 to 0.
  scroll.toEnd(1);
  scroll.setContentSize({300, 700});
  pass(2);
  EXPECT_EQ(scroll.offset(), 0);
  pull(middle, {0, 100});
  scroll.setContentSize({300, 100});
  touchEnded(middle);
  pass(1);
  // Content smaller than the view rests at its upper edge: 500 - 100 = 400.
  EXPECT_EQ(scroll.offset(), 400);
}

TEST_F(Scrolling, TellsOfMovementsOnceAFrame) {
  Scroll& scroll = add(stage(), vertical, {300, 2000});
  pass(0.1f);
  int told = 0;
  scroll.onScroll([&] { ++told; });
  pass(0.1f);
  EXPECT_EQ(told, 0);
  scroll.toEnd();
  scroll.setOffset(-100);
  pass(0.1f);
  EXPECT_EQ(told, 1);
  scroll.onScroll([&] { scroll.remove(); });  // for example, because its page closes
  scroll.toEnd();
  pass(0.1f);
}

TEST_F(Scrolling, TellsNobodyOnceItsPageHasClosedUnderTheFinger) {
  Node& page = stage().addNew<Node>();
  Scroll& scroll = add(page, vertical, {300, 2000});
  bool isOpen = true;
  scroll.onScroll([&] { EXPECT_TRUE(isOpen); });
  pull(middle, {0, 100});
  // No frame follows this movement, so word of it is still due when the page goes, and must not be
  // delivered.
  touchMoved(middle);
  page.remove();
  isOpen = false;
  const float before = scroll.offset();  // the finger is still down
  touchMoved(middle + Vec2{0, 50});
  EXPECT_EQ(scroll.offset(), before);
  pass(0.1f);
  touchEnded(middle);
  pass(0.1f);
}

TEST_F(Scrolling, WheelMovesTheInnermostThatStillCan) {
  Scroll& outer = add(stage(), vertical, {300, 2000});
  Scroll& inner = add(outer.content(), vertical, {300, 550});
  inner.setPosition(0, 1500);
  // The inner content has 550 - 500 = 50 units to go. One step uses them up, and the next goes to
  // the view around it.
  turnWheel(middle, -1);
  pass(1);
  EXPECT_EQ(inner.offset(), 0);
  EXPECT_EQ(outer.offset(), -1500);
  turnWheel(middle, -1);
  pass(1);
  EXPECT_GT(outer.offset(), -1500);
}

TEST(ClipNode, HidesFromTouchesWhatIsOutside) {
  ClipNode& clip = addView<ClipNode>(stage(), place);
  int taps = 0;
  // On the screen this child reaches from (0, 0) to (1000, 1000), so it is the clip that keeps the
  // tap at (50, 350) from it.
  addView<Node>(clip, {-100, -100, 1000, 1000}).onTap([&] { ++taps; });
  tapAt({50, 350});
  EXPECT_EQ(taps, 0);
  tapAt(middle);
  EXPECT_EQ(taps, 1);
  const Held<Node> shape = make<Node>();
  shape->setSize({50, 50});
  clip.through(shape);
  // The shape leaves an opening near the clip's corner; the middle, 150 by 250 units further in,
  // is now hidden.
  tapAt(middle);
  EXPECT_EQ(taps, 1);
  tapAt({place.x + 5, place.y + 5});
  EXPECT_EQ(taps, 2);
  EXPECT_TRUE(clip.clone()->clipsTouch(middle));
}

}  // namespace
