// A new hero of the practice world only owns what he has earned, and all his features begin at 0.
#include "beginner.h"
#include "engine/pause.h"
#include "state/achievements.h"
#include "state/companions.h"
#include "state/contests.h"
#include "state/cultivation.h"
#include "state/growing.h"
#include "state/items.h"
#include "state/shop.h"
#include "state/wardrobe.h"
#include "world/roles.h"

namespace {

struct Newcomer : BeginnersClient {};

TEST_F(Newcomer, OwnsNothingButHisWeaponClothesAndPotions) {
  begin(2);
  EXPECT_EQ(player->character.items.size(), 3);
  // A feature with a great many places is only looked at up to its first 100, which bounds the
  // time this takes.
  for (const Growing* feature : everyGrowing())
    for (int place = 0; place < std::min(feature->rules.places, 100); ++place)
      EXPECT_EQ(feature->level(place), 0) << "feature " << feature->rules.function << ", place " << place;
  for (const auto& [resource, amount] : player->character.resources) EXPECT_EQ(amount, 0) << itemName(resource);
}

TEST_F(Newcomer, ReadsAfterHisFirstPaymentThatItWasFreeAndIsNotStoppedAgain) {
  constexpr int sixYuan = 1;
  begin(0);
  doPaySDK(sixYuan);
  pass(0.5f);
  EXPECT_TRUE(reads("这6元没有扣款"));
  tap("知道了");
  // Parts the two payments, so that the second is judged by itself: no dialog may open, and the
  // news has to stand in the message layer instead.
  pass(6);
  doPaySDK(sixYuan);
  pass(0.5f);
  EXPECT_FALSE(isOpen("CommonTipBox3"));
  EXPECT_TRUE(reads("6元没有扣款", G_MsgLayer()));
}

TEST_F(Newcomer, TriesFashionOnAndKeepsItOnceItsCharmIsUsed) {
  constexpr int charm = 809813;
  begin(0, 35);
  EXPECT_FALSE(hasFashion());
  alter(*player, [](PracticeCharacter& character) { character.level = 36; });
  pass(1.5f);
  EXPECT_TRUE(hasFashion());
  EXPECT_EQ(fashion.level(), 1);
  reward(*player, {{charm}, {charm}});
  pass(0.2f);
  // The first use takes one charm of two and brings level 2. The second has to change nothing:
  // level 2 again, and still one charm in the bag.
  for (int times = 0; times < 2; ++times) {
    // Fetched anew each time, as using a charm changes the bag. It needs a name of its own, since
    // std::ranges::find gives no usable iterator into a temporary.
    const Items goods = PackageInfo.getBagGoodsList();
    PackageInfo.useItem(std::ranges::find(goods, charm, &ItemRecord::dwBaseID)->i64ItemID);
    pass(0.5f);
    EXPECT_EQ(fashion.level(), 2);
    EXPECT_EQ(held(player->character, charm), 1) << "another one would be lost";
  }
}

TEST_F(Newcomer, IsAsWeakAsBeforeOnceTheTrialOfFashionEnds) {
  begin(0, 36);
  pass(2);
  ASSERT_TRUE(hasFashion());
  // Both are read while the trial still runs, because afterwards the total no longer tells what he
  // has lost.
  const std::int64_t power = PlayerPool.getHero()->nFighting, gives = calculateAttackByAttrs(fashion.total());
  // If fashion gave nothing, the comparison below would hold without any loss of power.
  ASSERT_GT(gives, 0);
  skipTime(3 * 24 * 60 * 60);
  pass(2);
  EXPECT_NEAR(PlayerPool.getHero()->nFighting, power - gives, 1);
  EXPECT_EQ(fashion.level(shownFashion), 0) << "he wears his own clothes again";
}

TEST_F(Newcomer, FindsTheWayToHisWingsAsSoonAsHeMayHaveThem) {
  begin(0, 41);
  // Opens the page anew for each question, so that it is built for his present level, and closes
  // it again, so that the next question can't read what this one has left.
  const auto menuReads = [](std::string_view feature) {
    PushUI(findScreen("RoleInfoAll_EnterNew")->openSample());
    pass(0.5f);
    const bool found = reads(feature);
    findScreen("RoleInfoAll_EnterNew")->close();
    return found;
  };
  EXPECT_FALSE(menuReads("光翼"));
  alter(*player, [](PracticeCharacter& character) { character.level = 42; });
  pass(2.5f);
  EXPECT_TRUE(menuReads("光翼"));
}

// What a page shows as the hero's counts as soon as the feature opens, and not only from the next step on.
TEST_F(Newcomer, HasWhatAFeatureGivesFromItsOpeningOn) {
  begin(0);
  const auto powerAt = [](int level) {
    alter(*player, [level](PracticeCharacter& character) { character.level = level; });
    pass(2.5f);
    return PlayerPool.getHero()->nFighting;
  };
  // C++ doesn't say which side of the minus is worked out first, so he may go from 3 down to 2.
  // The power must therefore follow from the level alone.
  const std::int64_t ofALevel = powerAt(3) - powerAt(2);
  for (const Growing* feature : {&mounts, &fashion, &officialRank, &partner}) {
    const int opens = mydb_functionopen_tbl[feature->rules.function]["开启等级|dwOpenLevel"];
    // The three are worked out from left to right: below the opening level, at it, and then the
    // feature's own share while it is open. If a level brings 50 and the feature 300, the
    // difference has to be 350, give or take 1 for rounding. This supposes that a level here
    // brings as much as that from 2 to 3.
    const std::int64_t before = powerAt(opens - 1), now = powerAt(opens), gives = calculateAttackByAttrs(feature->total());
    EXPECT_GT(gives, 0) << "feature " << feature->rules.function;
    EXPECT_NEAR(now - before, ofALevel + gives, 1) << "feature " << feature->rules.function;
  }
}

TEST_F(Newcomer, IsRewardedOnceForAnAchievementWhateverItsNumber) {
  constexpr int ofLevels = 1, number = 40, merit = 701006;
  // Both rows are fulfilled at level 70, as they ask for 30 and 60. They are claimed by their
  // second number, 40 or 41, and not by the row's 1 or 2, and each brings 50 merit.
  writeTable("chengjiu", "编号,类型,子类型|Index,需求值,前端展示\n1,1,40,30,701006-50\n2,1,41,60,701006-50\n");
  begin(0, 70);
  const std::int64_t before = held(player->character, merit);
  for (int times = 0; times < 2; ++times) {
    send_msg_3_111(ofLevels, number);
    pass(0.5f);
    EXPECT_EQ(held(player->character, merit), before + 50);
  }
  EXPECT_FALSE(achievements->canClaim(mydb_chengjiu_tbl[1]));
  // Claiming number 40 must not mark its neighbour 41 as claimed.
  EXPECT_TRUE(achievements->canClaim(mydb_chengjiu_tbl[2]));
}

// Operators can leave out what a beginner would have, and provide for more players than there are.
struct OperatorsTable : Newcomer, testing::WithParamInterface<std::pair<const char*, const char*>> {
  // The fixture is built before the body of the test runs, so the table is in place when begin
  // makes the hero.
  OperatorsTable() { writeTable(GetParam().first, GetParam().second); }
};
TEST_P(OperatorsTable, KeepsNoNewcomerOut) {
  begin(0, 70);
  ASSERT_TRUE(PlayerPool.getHero());
  askForArena(true);
  pass(0.2f);
  EXPECT_FALSE(ArenaInfo->rivals.empty());
}
// The first two tables have a heading and no rows, and the third allows 20000 places in the arena.
// In each case he has to get in and find rivals.
INSTANTIATE_TEST_SUITE_P(With, OperatorsTable,
                         testing::Values(std::pair("chengjiu", "编号\n"), std::pair("skill", "编号\n"),
                                         std::pair("jinjichang", "编号,排名上限\n1,20000\n")));

}  // namespace
