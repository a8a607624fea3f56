/*
 * Plays the climb through six tiers of eggs, in which a blow costs hammers and a prize can be
 * claimed at the price of the others. goldenEggs holds what the server has told, and the rows of
 * the list show it, partly later because the hammer has to fall first. The waits of 5.5 seconds
 * let the list come to rest at the current tier; before that a row may still be off the screen.
 */
#include "state/golden_eggs.h"
#include "draws.h"
#include "engine/list.h"
#include "practice/belongings.h"
#include "proto/draws.pb.h"
#include "state/items.h"

namespace {

struct GoldenEggsPage : Draws {
  GoldenEggsPage() : Draws(ActivityMenu::LotteryEgg) {}
  static constexpr Tag tiers = "tiers", claiming = "claim", hammers = "hammers", firstEgg = "egg0", ground = "ground";
  // The list begins with the highest tier, so tier 6 is at index 0 and tier 1 at index 5.
  NodeRef tier(int number) { return shown(tiers).get()->find<List>(tiers)->at(6 - number); }
};

TEST_F(GoldenEggsPage, AnEggIsSmashedForHammers) {
  pass(5.5f);
  EXPECT_EQ(text(hammers), "已拥有：20");
  EXPECT_FALSE(shows(claiming)) << "nothing is won in this tier yet";
  tap(*tier(3)->find(nth(firstEgg, 1)));
  // Comes while the first blow is still under way and must cost nothing: one blow in tier 3 takes
  // three hammers, 20 - 3 = 17.
  tap(*tier(3)->find(nth(firstEgg, 2)));
  pass(0.2f);
  EXPECT_TRUE(isOpen("LotteryEgg_Success"));
  EXPECT_EQ(text(hammers), "已拥有：17") << "one blow at a time";
  EXPECT_EQ(goldenEggs->current, 4);
  constexpr Tag prize = "prize";
  EXPECT_FALSE(tier(3)->find(prize)->visible()) << "the hammer hasn't fallen yet";
  until([] { return !isOpen("LotteryEgg_Success"); });
  EXPECT_TRUE(tier(3)->find(prize)->visible());
  pass(5.5f);
  EXPECT_FALSE(able(tier(3)->find(firstEgg)));
  EXPECT_TRUE(able(tier(4)->find(firstEgg)));
}

TEST_F(GoldenEggsPage, TheTierBelowTheCurrentOneStandsAtTheLowerEdge) {
  pass(5.5f);
  ASSERT_EQ(goldenEggs->current, 3);
  EXPECT_NEAR(tier(2)->screenPoint({}).y, shown(tiers)->screenPoint({}).y, 1);
}

TEST_F(GoldenEggsPage, OnePrizeIsClaimedAndTheOthersAreGone) {
  pass(5.5f);
  tap(*tier(2)->find(ground));
  tap(claiming);
  EXPECT_TRUE(reads("是否领取第2层奖励?"));
  tap("确 定");
  pass(0.2f);
  // Claiming the prize of tier 2 empties all tiers, yet the current tier stays where it was.
  for (const auto& [number, tier] : goldenEggs->tiers) EXPECT_EQ(tier.prize.itemid, 0) << number;
  EXPECT_EQ(goldenEggs->current, 3) << "the climb goes on";
}

TEST_F(GoldenEggsPage, InTheLastTierOneEggIsSmashedAsWell) {
  draws::Eggs told;
  for (int number = 1; number <= 6; ++number) {
    auto& each = *told.add_tiers();
    each.set_index(number);
    // An index of 0 means that the first egg is smashed, -1 that none is. The last tier stays the
    // current one in both rounds, and its eggs can be touched just in the first.
    each.set_openindex(number < 6 ? 0 : -1);
  }
  for (const bool smashed : {false, true}) {
    if (smashed) {
      // The message counts its tiers from zero, so 5 is the sixth.
      told.mutable_tiers(5)->set_openindex(0);
      told.mutable_tiers(5)->set_item(801006);
    }
    tell(told);
    ASSERT_EQ(goldenEggs->current, 6);
    EXPECT_EQ(tier(6)->find(nth(firstEgg, 1))->touchable(), !smashed);
  }
}

TEST_F(GoldenEggsPage, ANewRoundLeadsToTheFirstTier) {
  draws::Eggs told;
  for (int number = 1; number <= 6; ++number) told.add_tiers()->set_index(number);
  tell(told);
  findScreen("LotteryEgg")->close();
  open();
  pass(5.5f);
  ASSERT_FALSE(tier(1)->onScreen());
  // A message without tiers begins a new round, and the list must travel down to tier 1, which was
  // off the screen.
  tell(draws::Eggs());
  EXPECT_TRUE(reads("新的一轮欢乐砸蛋活动开始"));
  pass(5.5f);
  EXPECT_TRUE(able(tier(1)->find(firstEgg)));
}

TEST_F(GoldenEggsPage, WithoutHammersTheWayLeadsToTheShop) {
  draws::Eggs told;
  // The open index is left at 0, which counts as smashed, so five such tiers put the climb at tier
  // 6.
  for (int number = 1; number <= 5; ++number) told.add_tiers()->set_index(number);
  tell(told);
  ASSERT_EQ(goldenEggs->current, 6);
  findScreen("LotteryEgg")->close();
  open();
  pass(5.5f);
  alter(*player, [](PracticeCharacter& hero) {
    std::erase_if(hero.items, [](const auto& item) { return item.second.dwBaseID == 804300; });
  });
  pass(0.2f);
  EXPECT_EQ(text(hammers), "已拥有：0");
  tap(*tier(6)->find(firstEgg));
  EXPECT_TRUE(reads("金锤不足，是否前往商城购买？"));
  tap("确定");
  pass(0.2f);
  EXPECT_FALSE(isOpen("LotteryEgg"));
  EXPECT_TRUE(reads("金锤")) << "further down in the mall";
}

}  // namespace
