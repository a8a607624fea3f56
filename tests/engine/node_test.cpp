/*
 * Builds small trees of boxes under the stage, touches them at chosen points and compares what
 * their handlers were told with what is expected. A touch goes in through touchBegan, touchMoved
 * and touchEnded and comes out as phases or taps at the node it meets. Actions advance by the
 * seconds given to passFrame, so the tests need no clock.
 */
#include "engine/node.h"

#include <gtest/gtest.h>

#include "engine/action.h"
#include "engine/stage.h"

namespace {

Node& addBox(Node& parent, Vec2 position, Size size, int z = 0) {
  Node& node = parent.add(make<Node>(), z);
  node.setAnchor({0, 0});
  node.setPosition(position);
  node.setSize(size);
  return node;
}

void tapAt(Vec2 point) {
  touchBegan(point);
  touchEnded(point);
}

TEST(Node, HandleToANodeThatIsGoneReadsAsEmptyAndTakesCalls) {
  NodeRef box = addBox(stage(), {0, 0}, {10, 10});
  ASSERT_TRUE(box);
  box->remove();
  EXPECT_FALSE(box);
  // Calls through the empty handle leave nothing behind, so the position still reads as zero
  // below. A node added through it can be used all the same and has a parent.
  box->setPosition(5, 5);
  Node& added = box->addNew<Node>();
  EXPECT_EQ(box->position(), Vec2{});
  added.setPosition(5, 5);
  ASSERT_TRUE(box->parent());
  box->parent()->addNew<Node>();
}

TEST(Node, TopmostTakesTheTouchUnlessItLetsItPass) {
  std::string taps;
  Node& lower = addBox(stage(), {0, 0}, {100, 100});
  Node& upper = addBox(stage(), {50, 0}, {100, 100});
  lower.onTap([&] { taps += "l"; });
  upper.onTap([&] { taps += "u"; });
  tapAt({75, 50});
  EXPECT_EQ(taps, "u");
  // A passing node still hears the tap and hands it on, so "u" grows by "ul" to "uul". Once the
  // lower box has the greater z, it takes the tap alone, which adds one "l".
  upper.setPassing(true);
  tapAt({75, 50});
  EXPECT_EQ(taps, "uul");
  lower.setZ(1);
  tapAt({75, 50});
  EXPECT_EQ(taps, "uull");
  lower.setVisible(false);
  upper.setEnabled(false);
  tapAt({75, 50});
  EXPECT_EQ(taps, "uull");
}

TEST(Node, LiftedOutsideIsNoTap) {
  std::vector<Phase> phases;
  addBox(stage(), {0, 0}, {100, 100}).onTouch([&](Node&, const Touch& touch) { phases.push_back(touch.phase); });
  touchBegan({50, 50});
  touchMoved({150, 50});
  touchEnded({150, 50});
  EXPECT_EQ(phases, (std::vector{Phase::began, Phase::moved, Phase::cancelled}));
}

// For example, an answer has removed the button while the finger was on it.
TEST(Node, WhatGoesUnderTheFingerIsNoTap) {
  Node& page = addBox(stage(), {0, 0}, {100, 100});
  Node& button = addBox(page, {0, 0}, {100, 100});
  int taps = 0;
  button.onTap([&] { ++taps; });
  const std::function<void(bool)> switches[] = {[&](bool on) { button.setVisible(on); },
                                                [&](bool on) { button.setTouchable(on); }, [&](bool on) { page.setVisible(on); },
                                                [&](bool on) { page.setEnabled(on); }};
  for (const auto& there : switches) {
    touchBegan({50, 50});
    there(false);
    touchEnded({50, 50});
    EXPECT_EQ(taps, 0);
    there(true);
  }
  tapAt({50, 50});
  EXPECT_EQ(taps, 1);
}

TEST(Node, WhileItWaitsNoTapBeginsOrEnds) {
  Node& button = addBox(stage(), {0, 0}, {100, 100});
  std::vector<Phase> phases;
  button.onTouch([&](Node&, const Touch& touch) { phases.push_back(touch.phase); });
  for (const bool waits : {true, false}) {
    button.setWaiting(waits);
    touchBegan({50, 50});
    // In the first round the touch begins while the button waits, so its end goes unheard too. In
    // the second the handler has heard the beginning, so it is owed an end and gets cancelled.
    button.setWaiting(!waits);
    touchEnded({50, 50});
  }
  EXPECT_EQ(phases, (std::vector{Phase::began, Phase::cancelled}));
}

// On wide screens, the areas beside the scene are black, and thumbs rest there. Only the world is larger than the scene.
TEST(Node, TakesNoTouchBesideTheScene) {
  int taps = 0;
  addBox(stage(), {-500, -500}, {3000, 3000}).onTap([&] { ++taps; });
  // All four points lie on the box, which reaches from -500 to 2500, so it is the edge of the
  // scene that turns the first three away.
  tapAt({-1, 100});
  tapAt({1335, 100});
  tapAt({100, 751});
  EXPECT_EQ(taps, 0);
  tapAt({1333, 100});
  EXPECT_EQ(taps, 1);
}

TEST(Node, MayRemoveItselfAndItsPageFromItsOwnHandler) {
  Node& page = addBox(stage(), {0, 0}, {100, 100});
  NodeRef button = addBox(page, {0, 0}, {100, 100});
  int taps = 0;
  // The handler removes its node and replaces itself while it runs. The captured string is read
  // after that, so the count of 100 shows that the closure lived until it returned.
  button->onTap([&, words = std::string(100, 'x')] {
    page.remove();
    button->onTap([] {});
    taps += static_cast<int>(words.size());
  });
  tapAt({10, 10});
  EXPECT_EQ(taps, 100);
  EXPECT_FALSE(button);
}

TEST(Node, TouchFindsTurnedScaledAndMirroredNodes) {
  Node& parent = addBox(stage(), {400, 100}, {100, 100});
  parent.setScale(-2, 2);
  Node& child = addBox(parent, {50, 0}, {20, 10});
  child.setRotation(90);  // clockwise around its corner, so that it is now below it
  int taps = 0;
  child.onTap([&] { ++taps; });
  tapAt(child.screenPoint(child.centre()));
  // This is the centre worked out by hand. Turned clockwise by 90 degrees, (10, 5) becomes (5,
  // -10); with the child's position it is (55, -10) in the parent, and the scale of (-2, 2) makes
  // it (-110, -20) from (400, 100).
  tapAt({400 - 2 * 55, 100 - 2 * 10});
  EXPECT_EQ(taps, 2);
  const Vec2 back = child.ownPoint(child.screenPoint({3, 4}));
  EXPECT_NEAR(back.x, 3, 1e-3);
  EXPECT_NEAR(back.y, 4, 1e-3);
}

TEST(Action, MovementsAtOnceAddUpAndStopWithTheNode) {
  Node& node = addBox(stage(), {0, 0}, {10, 10});
  bool ended = false;
  node.run(moveBy(1, {100, 0}).ease(Ease::exponentialOut));
  node.run(sequence({moveBy(0.5f, {0, 50}), wait(0.5f), call([&] { ended = true; })}));
  node.run(rotateBy(0.5f, 40));
  // This turn overlaps the one above from 0.2 to 0.5 seconds, and both count in full: 40 + 50 =
  // 90.
  node.run(sequence({wait(0.2f), rotateBy(0.5f, 50)}));
  // One frame more than a second, so that rounding in the sum of the steps can't leave an action
  // unfinished.
  for (int frame = 0; frame < 61; ++frame) passFrame(1 / 60.f);
  EXPECT_NEAR(node.rotation(), 90, 1e-2);
  EXPECT_NEAR(node.position().x, 100, 1e-2);
  EXPECT_NEAR(node.position().y, 50, 1e-2);
  EXPECT_TRUE(ended);

  ended = false;
  node.run(sequence({wait(0.1f), call([&] { ended = true; })}));
  node.remove();
  for (int frame = 0; frame < 60; ++frame) passFrame(1 / 60.f);
  EXPECT_FALSE(ended);
}

TEST(Action, RepeatsAndRunsFaster) {
  Node& node = addBox(stage(), {0, 0}, {10, 10});
  int laps = 0;
  node.run(repeated(sequence({wait(0.05f), call([&] { ++laps; })}), forEver));
  for (int frame = 0; frame < 100; ++frame) passFrame(0.01f);
  EXPECT_NEAR(laps, 20, 1);
}

}  // namespace
