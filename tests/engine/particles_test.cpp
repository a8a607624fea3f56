/*
 * Draws emitters into a list of vertices, without a window, and judges them by the number of
 * particles and their lowest and highest points. The function look turns a node into these three
 * numbers, and the tests compare them between frames or with bounds that follow from the preset.
 */
#include "engine/particles.h"

#include <gtest/gtest.h>

#include "engine/files.h"
#include "engine/painter.h"
#include "engine/stage.h"

namespace {

struct Seen {
  std::size_t particles;
  float lowest, highest;
};

Seen look(const Node& node) {
  DrawList drawn;
  Painter painter(drawn);
  node.drawTree(painter);
  // A particle is drawn with four vertices. The bounds begin inverted, so that the first vertex
  // sets both; they stay inverted if nothing is drawn.
  Seen seen{drawn.vertices.size() / 4, 1e9f, -1e9f};
  for (const Vertex& vertex : drawn.vertices) {
    seen.lowest = std::min(seen.lowest, vertex.y);
    seen.highest = std::max(seen.highest, vertex.y);
  }
  return seen;
}

class Emitters : public testing::Test {
 protected:
  Emitters() { addSearchPath(BUILT_RESOURCES); }
};

// 50 a second, each living for about a second, keep 50 in the air. At 100 units a second for at
// most 1.1 seconds they rise by 110, and half their size makes it 115, below the bound of 120.
const ParticlePreset rising{.picture = "skin/spark.png", .size = 10, .rate = 50, .life = {1.1f, 0.9f}, .speedY = {100, 100}};

TEST_F(Emitters, BurnsFromTheFirstFrameAndKeepsItsNumber) {
  Emitter& emitter = stage().addNew<Emitter>(rising);
  for (int frame = 0; frame < 120; ++frame) {
    const Seen seen = look(emitter);
    EXPECT_EQ(seen.particles, 50u);
    EXPECT_GT(seen.highest, 60);
    EXPECT_LT(seen.highest, 120);
    EXPECT_LT(seen.lowest, 30);
    passFrame(1 / 60.f);
  }
}

TEST_F(Emitters, IsBoundedAndAtRestWhileHidden) {
  ParticlePreset greedy = rising;
  greedy.rate = 1e6f;
  Emitter& emitter = stage().addNew<Emitter>(greedy);
  EXPECT_LE(look(emitter).particles, 200u);
  const float before = look(emitter).highest;
  stage().setVisible(false);
  passFrame(0.37f);
  EXPECT_EQ(look(emitter).highest, before);
  stage().setVisible(true);
  passFrame(0.37f);
  EXPECT_NE(look(emitter).highest, before);
}

TEST_F(Emitters, FollowsItsPath) {
  ParticlePreset walking = rising;
  walking.speedY = {0, 0};
  walking.path = {{0, {0, 0}}, {0.5f, {0, 1000}}, {1, {0, 0}}};
  Emitter& emitter = stage().addNew<Emitter>(walking);
  const Seen lap = look(emitter);  // each particle lives for one round, so the particles cover all of it
  EXPECT_GT(lap.highest, 800);
  EXPECT_LT(lap.lowest, 200);
  EXPECT_LT(lap.highest, 1010);

  walking.path = {{314, {43, 400}}};
  const Seen still = look(stage().addNew<Emitter>(walking));
  // A path of one point stands still whatever its time, so the middle of what is drawn is at that
  // point's height.
  EXPECT_NEAR((still.highest + still.lowest) / 2, 400, 10);
}

}  // namespace
