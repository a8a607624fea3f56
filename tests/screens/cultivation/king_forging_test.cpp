#include "player.h"
#include "state/king_forging.h"
#include "client.h"
#include "engine/list.h"
#include "practice/growing.h"

namespace {

constexpr Tag roll = "roll", take = "take";

TEST_F(Client, AnAffixIsRolledAndThenPutInForce) {
  enterPracticeWorld();
  levelsOf(*player, kingForging) = {{0, 5}, {affixPlace(0, 0), 0}};
  tellGrown(*player, kingForging);
  PushUI(findScreen("KingForge_Main")->openSample());
  // The second of the tabs, which are in a row of the page.
  shown("tabs")->children()[1]->find("tab button")->tap();
  pass(0.1f);
  List& lines = dynamic_cast<List&>(*shown("lines"));
  EXPECT_FALSE(lines.at(2)->find(roll)->touchable()) << "it opens with a higher level";
  EXPECT_FALSE(lines.at(0)->find(take)->touchable());
  const Cost price = refreshCost(0, 0);
  const std::int64_t had = heldOf(price.item);
  lines.at(0)->find(roll)->tap();
  pass(0.2f);
  EXPECT_FALSE(lines.at(0)->find(roll)->touchable()) << "he hasn't read yet what he has rolled";
  EXPECT_FALSE(lines.at(0)->find(take)->touchable());
  const Vec2 place = lines.at(0)->find(Tag("former"))->position();
  pass(1);
  EXPECT_LT(lines.at(0)->find(Tag("former"))->position().x, place.x) << "the new one has taken its place";
  EXPECT_EQ(heldOf(price.item), had - price.needed);
  const int rolled = affixesOf(0, 0).ctrefresh;
  ASSERT_NE(rolled, 0);
  EXPECT_EQ(affixesOf(0, 0).ctuse, 0);
  lines.at(0)->find(take)->tap();
  pass(0.2f);
  EXPECT_EQ(affixesOf(0, 0).ctuse, rolled);
  EXPECT_EQ(affixesOf(0, 0).ctrefresh, 0);
}

}  // namespace
