/*
 * Tests rolling an affix for a line of the hero's gear and putting it in force. The fixture sets
 * the levels on the player's side, tells them to the client and opens the second tab, so each test
 * begins with an empty first line. A roll goes out as a request and its answer fills ctrefresh;
 * taking moves that value to ctuse. Time moves on by explicit calls to pass, and several tests
 * depend on acting before an answer has come or a slide has ended.
 */
#include "state/king_forging.h"
#include "client.h"
#include "engine/list.h"
#include "player.h"
#include "practice/belongings.h"
#include "practice/growing.h"
#include "proto/equipment.pb.h"
#include "slow_line.h"

namespace {

constexpr Tag roll = "roll", take = "take";

struct Affixing : Client {
  Affixing() {
    enterPracticeWorld();
    levelsOf(*player, kingForging) = {{0, 5}, {affixPlace(0, 0), 0}};
    tellGrown(*player, kingForging);
    PushUI(findScreen("KingForge_Main")->openSample());
    // Chooses the second tab of the page.
    shown("tabs")->children()[1]->find("tab button")->tap();
    pass(0.1f);
  }
  NodeRef line(int index) { return dynamic_cast<List&>(*shown("lines")).at(index); }
};

TEST_F(Affixing, IsRolledAndThenPutInForce) {
  EXPECT_FALSE(line(2)->find(roll)->touchable()) << "it opens with a higher level";
  EXPECT_FALSE(line(0)->find(take)->touchable());
  const Cost price = refreshCost(0, 0);
  const std::int64_t had = heldOf(price.item);
  line(0)->find(roll)->tap();
  pass(0.2f);
  EXPECT_FALSE(line(0)->find(roll)->touchable()) << "he hasn't read yet what he has rolled";
  EXPECT_FALSE(line(0)->find(take)->touchable());
  // Measured before the slide is over, to have a start to compare with: a second later the former
  // affix has moved to the left.
  const Vec2 place = line(0)->find(Tag("former"))->position();
  pass(1);
  EXPECT_LT(line(0)->find(Tag("former"))->position().x, place.x) << "the new one has taken its place";
  EXPECT_EQ(heldOf(price.item), had - price.needed);
  const int rolled = affixesOf(0, 0).ctrefresh;
  ASSERT_NE(rolled, 0);
  EXPECT_EQ(affixesOf(0, 0).ctuse, 0);
  line(0)->find(take)->tap();
  pass(0.2f);
  EXPECT_EQ(affixesOf(0, 0).ctuse, rolled);
  EXPECT_EQ(affixesOf(0, 0).ctrefresh, 0);
}

TEST_F(Affixing, EachLineIsAPageAndAnotherPositionBeginsAtTheFirst) {
  constexpr Tag previous = "previous", next = "next";
  EXPECT_FALSE(shows(previous));
  tap(next);
  // Tapped while the list is still sliding, so a message refuses the roll. Half a second later the
  // same tap gets through.
  line(1)->find(roll)->tap();
  EXPECT_TRUE(reads("滑动中，稍后点击"));
  pass(0.5f);
  EXPECT_TRUE(shows(previous));
  line(1)->find(roll)->tap();
  pass(0.2f);
  EXPECT_NE(affixesOf(0, 1).ctrefresh, 0);
  shown("positions")->children()[1]->find("place")->tap();
  EXPECT_FALSE(shows(previous));
  EXPECT_TRUE(line(0)->onScreen());
}

TEST_F(Affixing, OnlyALineWithAnAffixLooksForItsPriceFirst) {
  const Cost price = refreshCost(0, 0);
  spend(*player, {{price.item, static_cast<int>(heldOf(price.item))}});
  pass(0.1f);
  int asked = 0;
  player->on<equipment::KingForge>([&](const equipment::KingForge&) { ++asked; });
  line(0)->find(roll)->tap();
  EXPECT_FALSE(isOpen("BagItem_GainAll"));
  pass(0.2f);
  EXPECT_EQ(asked, 1);
  // The bag is still empty, but now the line holds an affix. The same tap therefore opens the list
  // of sources, where the empty line had sent its request.
  levelsOf(*player, kingForging)[affixPlace(0, 0)] = 1;
  tellGrown(*player, kingForging);
  pass(2);
  line(0)->find(roll)->tap();
  EXPECT_TRUE(isOpen("BagItem_GainAll"));
}

TEST_F(Affixing, OnlyWhatHasBeenRolledSlidesIn) {
  const NodeRef rolled = line(0)->find(Tag("rolled"));
  const float place = rolled->position().x;
  line(0)->find(roll)->tap();
  // No time passes between the roll and this change of position, so the answer finds another
  // position's line on show and must not move it.
  shown("positions")->children()[1]->find("place")->tap();
  pass(0.2f);
  EXPECT_EQ(line(0)->find(Tag("rolled"))->position().x, place);
}

TEST_F(Affixing, EndsInItsPlaceHoweverLateTheAnswerCame) {
  // The handler captures this by reference, so the later 0 applies to the second roll. The first
  // answer comes about 0.8 seconds after its tap, and the second roll follows at 1.1, soon after
  // it. Wherever that leaves the slide, the label must end at its starting place.
  float answersIn = 0.8f;
  player->on<equipment::KingForge>(
      [&](const equipment::KingForge&) { player->every(answersIn, [] { return tellGrown(*player, kingForging), false; }); });
  const NodeRef rolled = line(0)->find(Tag("rolled"));
  const float place = rolled->position().x;
  tap(*line(0)->find(roll));
  pass(1.1f);
  answersIn = 0;
  tap(*line(0)->find(roll));
  pass(3);
  EXPECT_NEAR(rolled->position().x, place, 0.01f);
}

TEST_F(Affixing, ShowsHowMuchMaterialThereIsAndWhereToGetMore) {
  const int material = refreshCost(0, 1).item;
  EXPECT_EQ(text("held"), std::to_string(heldOf(material)));
  spend(*player, {{material, static_cast<int>(heldOf(material))}});
  pass(0.1f);
  EXPECT_EQ(text("held"), "0");
  tap(Tag("more"));
  EXPECT_TRUE(isOpen("BagItem_GainAll"));
}

class AffixingFarAway : OnSlowLine, public Affixing {};
TEST_F(AffixingFarAway, TakesNothingThatHeHasNotRead) {
  levelsOf(*player, kingForging) = {{0, 5}, {affixPlace(0, 0), 1}, {affixPlace(0, 0) + 1, 2}};
  tellGrown(*player, kingForging);
  pass(0.1f);
  // With two seconds of delay, the check at 1.2 seconds falls before the answer and the one at 3.2
  // seconds after it.
  SlowLine::seconds = 2;
  tap(*line(0)->find(roll));
  pass(1.2f);
  EXPECT_FALSE(line(0)->find(take)->touchable()) << "another one is being rolled";
  EXPECT_EQ(line(0)->find<Label>("former")->text(), "") << "the last one is still in its place";
  pass(2);
  EXPECT_TRUE(line(0)->find(take)->touchable());
}

}  // namespace
