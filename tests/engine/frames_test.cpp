/*
 * Drives animations by passing frames by hand and checks when they end, call back and go on. A
 * Probe of one second stands in for the picture, so the moment that it was shown can be compared
 * with the time passed.
 */
#include "engine/frames.h"

#include <gtest/gtest.h>

#include "engine/stage.h"

namespace {

// Records the moment that it was last told to show.
struct Probe : Moving {
  float length() const override { return 1; }
  void showAt(float seconds) override { shown = seconds; }
  float shown = -1;
};

void pass(float seconds) {
  // Rounds to whole frames of a sixtieth, so 0.9 seconds are 54 frames.
  for (int frame = 0; frame < std::lround(seconds * 60); ++frame) passFrame(1 / 60.f);
}

TEST(Animation, PlaysOnceAlsoWhileHiddenAndThenRemovesItself) {
  int ends = 0;
  Node& parent = stage().addNew<Node>();
  parent.setVisible(false);
  NodeRef first, next;
  const auto startNext = [&] {
    // The animation has already left its parent when it calls back, but it still exists.
    EXPECT_FALSE(first->parent());
    ++ends;
    next = parent.add(make<Animation>(make<Probe>(), Playing{.onEnd = [&] { ++ends; }}));
  };
  first = parent.add(make<Animation>(make<Probe>(), Playing{.removesItself = true, .onEnd = startNext}));
  pass(0.9f);
  EXPECT_EQ(ends, 0);
  pass(0.2f);
  EXPECT_EQ(ends, 1);
  EXPECT_FALSE(first);
  pass(2);
  EXPECT_EQ(ends, 2);
  ASSERT_TRUE(next);
  EXPECT_EQ(next->find<Probe>(1)->shown, 1);  // it stays at its last moment
}

TEST(Animation, RemovedBeforeItsEndNeverCallsBack) {
  int ends = 0;
  // Held keeps the animation alive after its removal, so it stays silent because it was removed
  // and not because it is gone.
  const Held<Node> animation = make<Animation>(make<Probe>(), Playing{.onEnd = [&] { ++ends; }});
  stage().add(animation);
  pass(0.5f);
  animation->remove();
  pass(2);
  EXPECT_EQ(ends, 0);
}

TEST(Animation, LoopGoesOnAfterItsRowWasPutAsideAndBack) {
  const Held<Node> row = make<Node>();
  row->add(make<Animation>(make<Probe>(), Playing{.loops = true}));
  const Ref<Probe> probe = row->find<Probe>(1);
  stage().add(row);
  pass(1.5f);
  // After 1.5 seconds, a loop of one second is at 0.5.
  EXPECT_NEAR(probe->shown, 0.5f, 0.02f);
  row->remove();
  pass(0.3f);
  stage().add(row);
  pass(0.3f);
  // Only the 0.3 seconds on the stage are added to 0.5, not those spent aside.
  EXPECT_NEAR(probe->shown, 0.8f, 0.02f);
}

}  // namespace
