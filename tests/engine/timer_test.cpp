/*
 * Drives timers with simulated frames instead of real time and counts how often their functions
 * run, so the expected numbers can be exact. A timer ends with its Timer object, so the tests hold
 * their timers in variables.
 */
#include "engine/timer.h"

#include <gtest/gtest.h>

#include <memory>
#include <optional>

#include "engine/pause.h"

namespace {

void pass(float seconds, float frame = 1 / 60.f) {
  // The margin absorbs rounding in the sum, which could otherwise add a frame: 2 seconds must give
  // 120.
  for (float passed = 0; passed + 1e-4f < seconds; passed += frame) advanceTimers(frame);
}

TEST(Timer, RunsAsOftenAsItsKindSays) {
  int frames = 0, halves = 0, once = 0, thrice = 0, untilFalse = 0;
  const Timer a = every(everyFrame, [&] { ++frames; });
  const Timer b = every(0.5, [&] { ++halves; });
  const Timer c = after(0.3, [&] { ++once; });
  const Timer d = startTimer(0.1, 3, [&](float) { return ++thrice, true; });
  const Timer e = every(0.1, [&] { return ++untilFalse < 2; });
  pass(2);
  EXPECT_EQ(frames, 120);
  EXPECT_EQ(halves, 4);
  EXPECT_EQ(once, 1);
  EXPECT_EQ(thrice, 3);
  EXPECT_EQ(untilFalse, 2);
  EXPECT_FALSE(c.running());
}

TEST(Timer, MayEndItselfAndOthersFromItsFunction) {
  std::optional<Timer> self, other;
  int runs = 0, othersRuns = 0;
  self = every(everyFrame, [&, text = std::string(50, 'x')] {
    // The function still runs after its own timer is gone, so its captured text must live until it
    // returns.
    self.reset();
    other.reset();
    runs += static_cast<int>(text.size());
  });
  other = every(everyFrame, [&] { ++othersRuns; });
  pass(1);
  EXPECT_EQ(runs, 50);
  EXPECT_EQ(othersRuns, 0);
}

TEST(Timer, MayTakeOthersWithItWhenItGoes) {
  int runs = 0;
  auto owned = std::make_shared<Timer>();
  Timer owner = every(everyFrame, [owned] {});
  *owned = every(everyFrame, [&] { ++runs; });
  const Timer behind = every(everyFrame, [] {});
  // Now only the function of owner holds the inner timer, so stopping the one may destroy both.
  owned.reset();
  owner.stop();
  pass(1);
  EXPECT_LE(runs, 1);
  EXPECT_TRUE(behind.running());
}

TEST(Timer, TellsTheSecondsThatReallyPassed) {
  float told = 0;
  const Timer timer = every(0.005, [&](float seconds) { told += seconds; });
  pass(1, 0.1f);
  EXPECT_NEAR(told, 1, 1e-3);
}

TEST(Timer, MakesUpForNoPause) {
  int runs = 0;
  const Timer timer = every(0.5, [&] { ++runs; });
  const double before = runTime();
  // Catching up on this hour would mean 7200 more runs; only the second that follows may count.
  skipTime(3600);
  EXPECT_EQ(runTime(), before + 3600);
  pass(1);
  EXPECT_EQ(runs, 2);
}

}  // namespace
