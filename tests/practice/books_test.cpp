// The server keeps its own books. If it read the client's records, tests would find no mistake in them.
#include "client.h"
#include "state/generators.h"
#include "state/treasure_hunt.h"
#include "world/roles.h"

TEST_F(Client, TheServerDoesntBelieveWhatTheClientBelieves) {
  enterPracticeWorld();
  const auto hunt = [] {
    huntTreasures(10);
    pass(0.2f);
    return PlayerPool.getHero()->dwZhuGold;
  };
  const std::int64_t before = PlayerPool.getHero()->dwZhuGold, after = hunt();
  treasureHuntInfo->discount = 0;
  EXPECT_EQ(hunt() - after, after - before);

  const auto store = [] {
    askForGenerators();
    pass(0.2f);
    return (*generators)[spiritTree].store;
  };
  const std::int64_t full = store();
  PlayerPool.getHero()->dwLevel = 1;
  EXPECT_EQ(store(), full);
}
