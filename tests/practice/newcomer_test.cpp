// A new hero of the practice world only owns what he has earned, and all his features begin at 0.
#include "base/roles.h"
#include "beginner.h"
#include "state/companions.h"
#include "state/contests.h"
#include "state/growing.h"
#include "state/items.h"

namespace {

struct Newcomer : BeginnersClient {};

TEST_F(Newcomer, OwnsNothingButHisWeaponClothesAndPotions) {
  begin(2);
  EXPECT_EQ(player->character.items.size(), 3);
  for (const Growing* feature : everyGrowing())
    for (int place = 0; place < std::min(feature->rules.places, 100); ++place)
      EXPECT_EQ(feature->level(place), 0) << "feature " << feature->rules.function << ", place " << place;
  for (const auto& [resource, amount] : player->character.resources) EXPECT_EQ(amount, 0) << itemName(resource);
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
  for (int times = 0; times < 2; ++times) {
    const Items goods = PackageInfo.getBagGoodsList();
    PackageInfo.useItem(std::ranges::find(goods, charm, &ItemRecord::dwBaseID)->i64ItemID);
    pass(0.5f);
    EXPECT_EQ(fashion.level(), 2);
    EXPECT_EQ(held(player->character, charm), 1) << "another one would be lost";
  }
}

// Operators can leave out what a beginner would have, and provide for more players than there are.
struct OperatorsTable : Newcomer, testing::WithParamInterface<std::pair<const char*, const char*>> {
  OperatorsTable() { writeTable(GetParam().first, GetParam().second); }
};
TEST_P(OperatorsTable, KeepsNoNewcomerOut) {
  begin(0, 70);
  ASSERT_TRUE(PlayerPool.getHero());
  askForArena(true);
  pass(0.2f);
  EXPECT_FALSE(ArenaInfo->rivals.empty());
}
INSTANTIATE_TEST_SUITE_P(With, OperatorsTable,
                         testing::Values(std::pair("chengjiu", "编号\n"), std::pair("skill", "编号\n"),
                                         std::pair("jinjichang", "编号,排名上限\n1,20000\n")));

}  // namespace
