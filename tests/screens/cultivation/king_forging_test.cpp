#include "state/king_forging.h"
#include "client.h"
#include "engine/list.h"
#include "practice/growing.h"

namespace {

constexpr int affixList = 6, refresh = 5, save = 6;

Player* player = nullptr;
const Feature watching{[](Player& entering) { player = &entering; }};

TEST_F(Client, AnAffixIsRolledAndThenPutInForce) {
  enterPracticeWorld();
  levelsOf(*player, kingForging) = {{0, 5}, {affixPlace(0, 0), 0}};
  tellGrown(*player, kingForging);
  PushUI(findScreen("KingForge_Main")->openSample());
  // The second of the tabs, which are in a row of the page.
  shown(4)->children()[1]->find(1)->tap();
  pass(0.1f);
  List& lines = dynamic_cast<List&>(*shown(affixList));
  EXPECT_FALSE(lines.at(2)->find(refresh)->touchable()) << "it opens with a higher level";
  EXPECT_FALSE(lines.at(0)->find(save)->touchable());
  lines.at(0)->find(refresh)->tap();
  pass(0.2f);
  const int rolled = affixesOf(0, 0).ctrefresh;
  ASSERT_NE(rolled, 0);
  EXPECT_EQ(affixesOf(0, 0).ctuse, 0);
  lines.at(0)->find(save)->tap();
  pass(0.2f);
  EXPECT_EQ(affixesOf(0, 0).ctuse, rolled);
  EXPECT_EQ(affixesOf(0, 0).ctrefresh, 0);
}

}  // namespace
