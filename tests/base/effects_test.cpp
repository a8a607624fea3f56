/*
 * Checks how clips are read from the effect table, how effects made from them play and end, and
 * which pictures figures get. The table may hold a clip as one entry or as one row per frame, and
 * both forms must give the same FrameClip. Tests that write files of their own use OwnFiles, which
 * also collects the reported problems; the number of these matters as much as the result, since
 * broken data should be told and yet not stop the rest. Effects and figures are put on the stage
 * and moved on by pass().
 */
#include "base/effects.h"

#include <gmock/gmock.h>

#include "engine/stage.h"
#include "own_files.h"
#include "plain_picture.h"
#include "world/figure.h"

namespace {

constexpr const char* beaten = "Role_Action/922125/beaten/A0";

// Goes in steps of a sixtieth of a second, as a running client would, so that ends and callbacks
// come in their own frames. The number of steps is rounded: 0.1 seconds are 6 frames.
void pass(float seconds) {
  for (int frame = 0; frame < std::lround(seconds * 60); ++frame) passFrame(1 / 60.f);
}

// Shared by the tests of both forms of the table, which have to yield exactly this clip.
void expectBeaten() {
  const FrameClip* clip = Effect_LL_Ani(beaten);
  ASSERT_TRUE(clip);
  EXPECT_EQ(clip->columns, 2);
  EXPECT_EQ(clip->cell, (Size{156, 140}));
  ASSERT_EQ(clip->frames.size(), 3u);  // the sheet has four cells, but the entry only three frames
  // The table's y counts from the opposite edge of a sheet 512 high: y 241 and height 125 give 512
  // - 241 - 125 = 146.
  EXPECT_EQ(clip->frames[1].place, (Rect{210, 512 - 241 - 125, 137, 125}));
  // Each frame has time 6, counted in sixtieths of a second: 3 * 6 / 60 = 0.3.
  EXPECT_FLOAT_EQ(clip->seconds(), 0.3f);
  EXPECT_FALSE(Effect_LL_Ani("Role_Action/922125/beaten/A4"));
}

TEST(Clips, AreReadFromEntries) {
  addSearchPath(RESOURCES);
  expectBeaten();
}

TEST(Clips, AreReadFromFrameRows) {
  const OwnFiles files;
  const auto row = [](std::string path, std::string image, std::string numbers) {
    return R"({"fn": ")" + path + R"(", "img": ")" + image + R"(", "power": 0, "time": 6, )" + numbers + "}";
  };
  const std::string grid = R"(, "max_w_count": 2, "max_h_count": 2, "max_w": 156, "max_h": 140)";
  // Each row repeats the grid of the sheet, 2 by 2 cells, but only rows with the same "fn" make up
  // a clip. The last row has another path and mustn't become a fourth frame of the first clip.
  files.write(
      "effects/Effect_LL_Ani.json",
      "[" + row(beaten, "beaten_00001.png", R"("x": 199, "y": 240, "Tempy": 133, "sizew": 156, "sizeh": 140)" + grid) + "," +
          row(beaten, "beaten_00002.png", R"("x": 210, "y": 241, "Tempy": 147, "sizew": 137, "sizeh": 125)" + grid) + "," +
          row(beaten, "beaten_00003.png", R"("x": 214, "y": 246, "Tempy": 136, "sizew": 144, "sizeh": 131)" + grid) + "," +
          row("Role_Action/922125/beaten/A1", "beaten_10001.png",
              R"("x": 200, "y": 200, "Tempy": 213, "sizew": 100, "sizeh": 100)" + grid) +
          "]");
  expectBeaten();
}

TEST(Clips, KeepTheOrderOfTheirFramesWhereverTheseStand) {
  const OwnFiles files;
  std::string table = R"({"whole": {"mwc": 1, "mhc": 1, "mw": 8, "mh": 8, "group": [[0, 0, 8, 8, 4]]})";
  // As text "10" comes before "2"; the frames have to follow the numbers. Each x equals its row's
  // number, so the places reveal the order.
  for (const int number : {1, 10, 11, 2, 3})  // in the order in which tools sort these names
    for (const std::string clip : {"frames", "whole"})
      table += ", \"" + std::to_string(number + (clip == "whole" ? 100 : 0)) + R"(": {"fn": ")" + clip + R"(", "x": )" +
               std::to_string(number) +
               R"(, "y": 0, "time": 6, "sizew": 8, "sizeh": 8, "max_w_count": 2, "max_w": 8, "max_h": 8})";
  files.write("effects/Effect_LL_Ani.json", table + "}");
  ASSERT_TRUE(Effect_LL_Ani("frames") && Effect_LL_Ani("whole"));
  std::vector<float> places;
  for (const FrameClip::Frame& frame : Effect_LL_Ani("frames")->frames) places.push_back(frame.place.x);
  EXPECT_THAT(places, testing::ElementsAre(1, 2, 3, 10, 11));
  // "whole" has an entry of its own besides five rows under the same name. The entry wins, and the
  // rows add nothing to it.
  EXPECT_EQ(Effect_LL_Ani("whole")->frames.size(), 1u) << "nothing plays twice over";
}

TEST(Clips, OneBrokenEntryIsReportedAndLeftOut) {
  const OwnFiles files;
  const std::string numbers = R"("y": 0, "time": 6, "sizew": 8, "sizeh": 8, "max_w_count": 2, "max_w": 8, "max_h": 8})";
  // Row 3 lacks its x and "a" has a word for a number: these are the two problems. Rows 1 and 2
  // remain a clip of two frames, and "b" is accepted although its "mwc" is 0.
  files.write("effects/Effect_LL_Ani.json", R"({"1": {"fn": "rows", "x": 1, )" + numbers + R"(, "2": {"fn": "rows", "x": 2, )" +
                                                numbers + R"(, "3": {"fn": "rows", )" + numbers +
                                                R"(, "a": {"mwc": "two"},
                                                "b": {"mwc": 0, "mhc": 1, "mw": 8, "mh": 8, "group": [[0, 0, 8, 8, 4]]}})");
  ASSERT_TRUE(Effect_LL_Ani("rows"));
  EXPECT_EQ(Effect_LL_Ani("rows")->frames.size(), 2u);
  EXPECT_FALSE(Effect_LL_Ani("a"));
  EXPECT_TRUE(Effect_LL_Ani("b"));
  EXPECT_EQ(files.problems.size(), 2u);
}

TEST(Effects, OpeningBurstLastsAsLongAsItsClipAndGoes) {
  addSearchPath(RESOURCES);
  addSearchPath(BUILT_RESOURCES);
  bool ended = false;
  const NodeRef burst = stage().add(load_Ani2D("Effect_Action/45025", 0, true, [&] { ended = true; }));
  EXPECT_FALSE(burst->child(1)->children().empty());
  // Stops 0.1 seconds before the end; the next 0.2 seconds lead past it. By then the node has
  // removed itself, and the reference to it has become empty.
  pass(Effect_LL_Ani("Effect_Action/45025")->seconds() - 0.1f);
  EXPECT_FALSE(ended);
  pass(0.2f);
  EXPECT_TRUE(ended);
  EXPECT_FALSE(burst);
}

TEST(Effects, MissingClipShowsNothingAndStillEnds) {
  addSearchPath(RESOURCES);
  int ends = 0;
  // The calls differ only in 0 and -1. Without a clip one of them still reports its end, so that
  // whoever waits for it can go on, while the other stays silent.
  stage().add(load_Ani2D("Effect_Action/1", 0, false, [&] { ++ends; }));
  stage().add(load_Ani2D("Effect_Action/1", -1, false, [&] { ++ends; }));
  pass(1);
  EXPECT_EQ(ends, 1);
}

TEST(Effects, ParticlesComeByName) {
  const OwnFiles files;
  addSearchPath(RESOURCES);
  addSearchPath(BUILT_RESOURCES);
  for (const char* name : {"火焰1", "火焰2", "星光1", "星光2", "星光3", "test1", "自动使用技能"})
    stage().add(Create_Particle(name, 0.5f));
  pass(0.1f);
  EXPECT_THAT(files.problems, testing::IsEmpty());
  // An unknown name gives an empty node and one problem that names it, so the caller can add the
  // result without asking.
  EXPECT_TRUE(stage().add(Create_Particle("火焰3")).children().empty());
  EXPECT_THAT(files.problems, testing::ElementsAre(testing::HasSubstr("火焰3")));
}

// A monster with a mistyped picture is still visible.
TEST(Figures, AreThoseOfTheTableOrStandIns) {
  OwnFiles files;
  files.write("skin/figures/fish.png", plainPicture(8, 8));
  files.write("img/lotus.png", plainPicture(8, 8));
  EXPECT_EQ(figurePicture(Cell("fish"), "map_boss"), "skin/figures/fish.png");
  EXPECT_EQ(figurePicture(Cell("img/lotus.png"), "map_npc"), "img/lotus.png");
  EXPECT_EQ(figurePicture(Cell("0"), "map_boss"), "skin/figures/map_boss.png");
  EXPECT_THAT(files.problems, testing::IsEmpty());
  // Asked twice, but told once: a missing picture is not reported again for each role that wants
  // it.
  for (int i = 0; i < 2; ++i) EXPECT_EQ(figurePicture(Cell("clam"), "map_boss"), "skin/figures/map_boss.png");
  EXPECT_THAT(files.problems, testing::ElementsAre("there is no picture skin/figures/clam.png"));
}

TEST(Figures, BreatheOnceTheyPlay) {
  const OwnFiles files;
  addSearchPath(RESOURCES);
  addSearchPath(BUILT_RESOURCES);
  Figure& hero = stage().add(Create_BoneAni("NanZhanShi/ZhanShi"));
  const auto breath = [&] { return hero.children().at(2)->scale().y; };
  pass(1);
  // Until play() is called the figure stands still at its natural height; afterwards the third
  // child is stretched a little.
  EXPECT_EQ(breath(), 1);
  hero.play("Dle");
  pass(1);
  EXPECT_GT(breath(), 1);
  EXPECT_THAT(files.problems, testing::IsEmpty());
  // An unknown figure can be played like any other; it costs one problem.
  stage().add(Create_BoneAni("nobody")).play("animation");
  pass(0.1f);
  EXPECT_EQ(files.problems.size(), 1u);
}

}  // namespace
