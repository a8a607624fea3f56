/*
 * Buys in the mall and in the quick purchase dialog, and checks that the number offered respects
 * both the purse and the purchase limit.
 */
#include "screens/shop.h"

#include "belongings.h"

namespace {

constexpr int limitedPill = 702003, goodsOfPill = 1004, goodsOfDew = 1005, forGold = 1001;
constexpr Tag goods = "goods", goodsCell = "buy";
constexpr Tag buyButton = "take", cancel = "cancel", plus = "plus", count = "count", total = "price";

struct Shopping : Belongings {};

TEST_F(Shopping, TheMallSellsSomeThingsOnlySoOften) {
  const int pills = held(limitedPill);
  const std::int64_t ingots = hero().dwZhuGold;
  PushUI(UI_shopMain(mall));
  tapIn(row(goods, "九转金丹"), goodsCell);
  // Fifteen taps would lead from 1 to 16, so the count has to stop at 11. At 20 ingots each that
  // makes 220.
  for (int taps = 0; taps < 15; ++taps) tap(plus);
  EXPECT_EQ(text(count), "数量：11") << "five, and one for each VIP level";
  EXPECT_EQ(text(total), "220");
  tap(buyButton);
  pass(0.2f);
  EXPECT_EQ(held(limitedPill), pills + 11);
  EXPECT_EQ(hero().dwZhuGold, ingots - 220);
  EXPECT_TRUE(reads("已售罄", *row(goods, "九转金丹")));

  tapIn(row(goods, "九转金丹"), goodsCell);
  EXPECT_TRUE(reads("提升VIP可增加购买次数或明天再试"));
  EXPECT_FALSE(shows(buyButton));

  hero().dwZhuGold = 9;
  tapIn(row(goods, "回春露"), goodsCell);
  EXPECT_FALSE(shows(buyButton));
  tap("充值");
  pass(0.2f);
  EXPECT_TRUE(isOpen("payMain"));
}

TEST_F(Shopping, NobodyBuysMoreThanHeCanPayOrCarry) {
  // Either the purse, the purchase limit or the dialog's own maximum of 999 decides: 65 ingots buy
  // three pills at 20, and a million still buys only 11. With 9 ingots the count stays at 1.
  struct {
    int goods;
    std::int64_t gold, ingots;
    int most;
  } const cases[] = {{goodsOfDew, 0, 35, 3}, {goodsOfDew, 99'999, 9, 1},      {goodsOfDew, 0, 1'000'000, 999},
                     {forGold, 600, 0, 3},   {goodsOfPill, 0, 1'000'000, 11},  // limited by the number that he may buy
                     {goodsOfPill, 0, 65, 3}};
  for (const auto& expected : cases) {
    SCOPED_TRACE(expected.goods);
    hero().dwGold = expected.gold;
    hero().dwZhuGold = expected.ingots;
    PushUI(UI_QuickPurchase(expected.goods));
    const NodeRef button = shown(plus);
    // From 1 it takes 998 taps to reach 999, so a thousand would exceed the highest limit.
    for (int taps = 0; taps < 1000; ++taps) tap(*button);
    EXPECT_EQ(text(count), "数量：" + std::to_string(expected.most));
    tap(cancel);
  }
  // Unknown goods give no dialog instead of an empty one.
  EXPECT_FALSE(UI_QuickPurchase(4711));
}

}  // namespace
