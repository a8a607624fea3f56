/*
 * Runs a light around eight places and counts the frames; a frame of 0.01 seconds matches the
 * pace, so frames are steps.
 */
#include "screens/kit/prize_ring.h"

#include "client.h"
#include "screens/kit/slots.h"

namespace {

struct Ring : Client {
  int stepsTo(PrizeRing& ring, int target) {
    bool stopped = false;
    ring.run(target, [&] { stopped = true; });
    int frames = 0;
    for (; ring.running(); ++frames) passFrame(0.01f);
    EXPECT_TRUE(stopped);
    for (int light = 1; light <= 8; ++light)
      EXPECT_EQ(page.widget(nth("light0", light - 1))->visible(), light == target) << light;
    return frames - 1;  // the light stops in the last frame
  }
  const Widgets page{"洪福转盘"};
  const std::vector<Tag> lights = inRow("light0", 8);
};

TEST_F(Ring, GoesTwiceAroundFromWhereItStandsAndOnToTheTarget) {
  PrizeRing ring{page, lights, {.pace = 0.01, .wholeRounds = true}};
  // Each run makes 16 steps and those to the target: from 5 to 3 are 6, hence 22, and from 3 to 3
  // a whole round, hence 24.
  for (const auto& [target, steps] : {std::pair(1, 17), {5, 20}, {3, 22}, {3, 24}, {8, 21}, {1, 17}})
    EXPECT_EQ(stepsTo(ring, target), steps) << target;
}

TEST_F(Ring, OrPassesTheFirstPrizeTwice) {
  PrizeRing ring{page, lights, {.pace = 0.01}};
  // From 5 it reaches the first after 4 steps, again after 12, and the third after 14.
  for (const auto& [target, steps] : {std::pair(1, 17), {5, 20}, {3, 14}}) EXPECT_EQ(stepsTo(ring, target), steps) << target;
  ring.clear();
  EXPECT_EQ(stepsTo(ring, 3), 19) << "it begins at the first again";
}

}  // namespace
