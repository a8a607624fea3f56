/*
 * A countdown of 2 reports 2 at once, does not count the 60 seconds of skipTime, and ends through
 * its second callback, recorded as 0.
 */
#include "screens/kit/countdown.h"

#include "client.h"
#include "engine/pause.h"

namespace {

TEST_F(Client, WhoLooksAwayFromHisPhoneLosesNoSecondOfACountdown) {
  std::vector<int> told;
  const Timer timer = countDown(2, [&](int left) { told.push_back(left); }, [&] { told.push_back(0); });
  skipTime(60);
  pass(0.5f);
  EXPECT_THAT(told, testing::ElementsAre(2));
  pass(2);
  EXPECT_THAT(told, testing::ElementsAre(2, 1, 0));
}

}  // namespace
