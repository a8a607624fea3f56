/*
 * Tests when a hero gets his first mount and what fighting does to it. Both tests change the
 * practice character directly, let time pass, and then look at the client's own state.
 */
#include <algorithm>

#include "beginner.h"
#include "state/function_gate.h"
#include "state/known_items.h"
#include "state/mounts.h"
#include "state/skills.h"
#include "world/roles.h"

namespace {

TEST_F(BeginnersClient, TheFirstMountComesWithTheLevelThatOpensTheFeature) {
  begin(0);
  const int level = FunctionOpen.GetFunctionOpenLevel(features::mounts);
  // If the feature opens at level 20, he must have no mount at 19 and one at 20.
  for (const int reached : {level - 1, level}) {
    alter(*player, [reached](PracticeCharacter& character) { character.level = reached; });
    pass(1.5f);
    EXPECT_EQ(MountsInfo->getMountsId().has_value(), reached == level);
  }
  FunctionOpen.OpenPanelByFunctionId(features::mounts);
  EXPECT_TRUE(isOpen("Mounts"));
}

TEST_F(BeginnersClient, WhoFightsGetsOffHisMountSoHisDogFightsToo) {
  constexpr int talisman = 30100, dog = 30600;
  begin(2, 40);
  alter(*player, [](PracticeCharacter& character) {
    character.dragonVeins = 3;
    give(character, {items::skillPage, 10});
    give(character, {GRT_GOLD, 100'000});
  });
  pass(1.5f);
  learnSkill(dog);
  g_AtcionUpDownHorse();
  pass(0.5f);
  // He has to be riding first, or the 0 expected after the fight would prove nothing.
  ASSERT_NE(PlayerPool.getHero()->rideid, 0);
  castSkill(talisman, 0, PlayerPool.getHero()->logicPos);
  pass(5);
  EXPECT_EQ(PlayerPool.getHero()->rideid, 0);
  EXPECT_TRUE(std::ranges::any_of(PlayerPool.playerList,
                                  [](const auto& role) { return role.second->szMasterName == PlayerPool.getHero()->fullname; }));
}

}  // namespace
