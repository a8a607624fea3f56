/*
 * Follows the points of the treasure hunt from winning them to spending them in the points mall,
 * and compares what the dialogs offer with what the server then grants.
 */
#include "state/treasure_hunt.h"

#include "client.h"
#include "engine/list.h"
#include "player.h"
#include "practice/belongings.h"
#include "screens/shop.h"
#include "state/resources.h"

namespace {

constexpr Tag ten = "ten times";

struct Treasures : Client {};

TEST_F(Treasures, CostIngotsAndGivePointsForTheMall) {
  enterPracticeWorld();
  const std::int64_t ingots = heldOf(GRT_YB), points = heldOf(huntingPoints);
  PushUI(UI_shopMain());
  std::size_t found = 0;
  // The listener writes to found, so it is declared later and thereby destroyed first.
  const Listening told = treasuresFound.listen([&](const auto& items) { found = items.size(); });
  tap(ten);
  pass(0.3f);
  EXPECT_EQ(found, 10u);
  EXPECT_TRUE(isOpen("ItemUseResultShow")) << "he reads all that he has won";
  tap(Tag("to bag"));
  EXPECT_FALSE(isOpen("BagAll")) << "he goes on hunting";
  EXPECT_LE(heldOf(GRT_YB), ingots - 160);  // a discount of 20%
  EXPECT_EQ(heldOf(huntingPoints), points + 10);
  findScreen("TreasureHunting")->close();

  PushUI(UI_shopMain(pointsMall));
  EXPECT_TRUE(reads("寻宝积分：" + std::to_string(points + 10)));
}

TEST_F(Treasures, PointsBuySoManyADay) {
  enterPracticeWorld();
  PushUI(UI_shopMain(pointsMall));
  pass(0.2f);
  constexpr Tag open = "buy", left = "limit", plus = "plus", take = "take";
  const NodeRef goods =
      // Goods for 60 points, which can be bought five times a day
      findScreen("shopMain")->root()->find<List>(Tag("goods"))->at(5);
  goods->find(open)->tap();
  pass(0.1f);
  EXPECT_TRUE(reads("今日可兑换5次"));
  // Five taps ask for six, and the daily limit is five, but 150 points at 60 each pay for two.
  // That leaves 30 points and three purchases for today.
  for (int times = 0; times < 5; ++times) tap(plus);
  EXPECT_TRUE(reads("数量：2")) << "the hero has 150 points";
  EXPECT_TRUE(reads("120积分"));
  tap(take);
  pass(0.2f);
  EXPECT_FALSE(isOpen("ItemGet"));
  EXPECT_EQ(heldOf(huntingPoints), 30);
  EXPECT_EQ(goods->find<Label>(left)->text(), "今日剩余 3");

  goods->find(open)->tap();
  pass(0.1f);
  // The count doesn't fall below 1 even though 30 points are too few. The refusal comes when he
  // takes the goods.
  EXPECT_TRUE(reads("数量：1"));
  tap(take);
  pass(0.2f);
  EXPECT_TRUE(reads("积分不足")) << "he learns what he lacks";
  EXPECT_EQ(heldOf(huntingPoints), 30);
}

TEST_F(Treasures, AsManyAreSoldAsTheDialogOffers) {
  enterPracticeWorld();
  reward(*player, {{huntingPoints, 2000}});
  PushUI(UI_shopMain(pointsMall));
  pass(0.2f);
  tap(Tag("buy"));  // goods without a limit
  pass(0.1f);
  const NodeRef knob = shown("knob");
  const Vec2 from = knob->screenPoint(knob->centre());
  // Dragging the knob far past its end picks the highest number that the dialog offers. If the
  // server refused that number, the dialog would stay open.
  touchBegan(from);
  touchMoved({from.x + 1000, from.y});
  touchEnded({from.x + 1000, from.y});
  tap(Tag("take"));
  pass(0.2f);
  EXPECT_FALSE(isOpen("ItemGet"));
}

}  // namespace
