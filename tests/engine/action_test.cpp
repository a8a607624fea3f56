/*
 * Runs actions on nodes of the shared stage and checks what the nodes look like after some
 * simulated time. passFrame moves that time by the seconds it is given, so a test can take one
 * large step or, with pass, many small ones.
 */
#include "engine/action.h"

#include <gtest/gtest.h>

#include "engine/stage.h"

namespace {

// Rounds the count of frames: 0.1 seconds make six, whatever the error of the float.
void pass(float seconds) {
  for (int frame = 0; frame < std::lround(seconds * 60); ++frame) passFrame(1 / 60.f);
}

TEST(Action, StepsAfterTheOneThatStopsItAreDropped) {
  for (const bool atOnce : {false, true}) {
    const Held<Node> page = make<Node>();
    stage().add(page);
    int steps = 0;
    const std::vector<Action> parts{call([&] { ++steps, page->remove(); }), call([&] { ++steps; })};
    page->run(atOnce ? together(parts) : sequence(parts));
    pass(0.1f);
    EXPECT_EQ(steps, 1);
  }
}

TEST(Action, EasesGoTheirWayAndArriveExactly) {
  struct Case {
    Ease ease;
    float afterQuarter;  // share of the way after a quarter of the time
  };
  // For example, exponentialOut is 1 - 2^-2.5 = 0.8232, and sineInOut is (1 - cos 45°) / 2 =
  // 0.1464.
  for (const auto& [ease, afterQuarter] :
       {Case{Ease::linear, 0.25f}, Case{Ease::exponentialOut, 0.8232f}, Case{Ease::exponentialInOut, 0.0156f},
        Case{Ease::sineInOut, 0.1464f}, Case{Ease::inOut, 0.2872f}, Case{Ease::backOut, 0.8174f}, Case{Ease::squareRoot, 0.5f}}) {
    Node& node = stage().addNew<Node>();
    node.run(moveTo(4, {100, 0}).ease(ease));
    passFrame(1);
    EXPECT_NEAR(node.position().x, 100 * afterQuarter, 0.1f) << static_cast<int>(ease);
    // Five of four seconds have passed now, so the rest must not carry the node beyond its goal.
    passFrame(4);
    EXPECT_NEAR(node.position().x, 100, 1e-3f) << static_cast<int>(ease);
  }
}

TEST(Action, BlinksJumpsAndFadesEndAsTheyBegan) {
  Node& node = stage().addNew<Node>();
  node.run(together({blink(2, 5), jump(1, 30), sequence({fadeOut(1), fadeIn(1)})}));
  int hidden = 0;
  float highest = 0;
  bool wasVisible = true;
  // Stops one frame short of the two seconds that the blinking takes.
  for (int frame = 0; frame < 119; ++frame) {
    passFrame(1 / 60.f);
    if (wasVisible && !node.visible()) ++hidden;
    wasVisible = node.visible();
    highest = std::max(highest, node.position().y);
  }
  EXPECT_EQ(hidden, 5);
  EXPECT_NEAR(highest, 30, 0.1f);
  pass(0.1f);
  EXPECT_TRUE(node.visible());
  EXPECT_NEAR(node.position().y, 0, 1e-3f);
  EXPECT_EQ(node.opacity(), 255);
}

}  // namespace
