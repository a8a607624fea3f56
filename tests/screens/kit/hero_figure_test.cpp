/*
 * Draws a stand frame by frame and demands vertices in each of ten frames after a change of
 * clothes, although the pictures come from reading that runs beside the frames.
 */
#include "screens/kit/hero_figure.h"

#include <chrono>
#include <thread>

#include "client.h"
#include "engine/painter.h"
#include "engine/picture.h"

namespace {

// What he wears consists of several pictures, which are read beside the frames.
TEST_F(Client, AHeroNeverVanishesWhileHeTriesSomethingOn) {
  readPicturesBesideFrames();
  Node& stand = stage().addNew<Node>();
  stand.setSize({400, 600});
  const auto isThere = [&] {
    passFrame(1 / 60.f);
    DrawList seen;
    collect(stand, seen);
    return !seen.vertices.empty();
  };
  standInFashion(HeroRecord{}, 0, NodeRef(stand));
  // Real time must pass for the reading; 500 rounds of 5 milliseconds bound the sleep to about 2.5
  // seconds.
  for (int frame = 0; frame < 500 && !isThere(); ++frame) std::this_thread::sleep_for(std::chrono::milliseconds(5));
  standInFashion(HeroRecord{}, 5, NodeRef(stand));
  for (int frame = 0; frame < 10; ++frame) EXPECT_TRUE(isThere()) << frame;
}

}  // namespace
