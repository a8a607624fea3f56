// The feature that opens when the hero hands in a quest for reaching a level.
#include "base/text.h"
#include "client.h"
#include "player.h"
#include "proto/fight.pb.h"
#include "proto/quests.pb.h"
#include "state/features.h"
#include "state/quests.h"

namespace {

struct NewFeature : Client {
  NewFeature() { enterPracticeWorld(); }

  // Tells of the quest as under way and then as finished, with the function as its target, and
  // leaves time for the feature to open.
  void handIn(FunctionId function) {
    constexpr int levelQuest = 301;
    for (const QUESTSTATUS status : {QUESTDOING, QUESTFINISH}) {
      quest::Quests told;
      quest::Quest& quest = *told.add_quests();
      quest.set_nid(levelQuest);
      quest.set_nactiontype(status);
      quest.add_data()->set_ntarid(function);
      player->reply(told);
      pass(0.05f);
    }
    pass(0.3f);
  }
};

TEST_F(NewFeature, ClosesByItselfButLeavesADeadHeroHisChoice) {
  // Lets the window close without the player, as it does within the 20 seconds below.
  MissionInfo->goesOnByItself = true;
  handIn(features::experienceBead);
  ASSERT_TRUE(isOpen("BeadsEXP"));
  pass(1);
  // The server's own hero has to be dead too, not just the message sent.
  player->hero.set_nnowhp(0);
  fight::HeroDies dies;
  dies.set_szkillname(utf2asc("黑风寨主"));
  player->reply(dies);
  pass(20);
  EXPECT_FALSE(isOpen("BeadsEXP"));
  EXPECT_TRUE(isOpen("DieAndRelive"));
}

TEST_F(NewFeature, NothingOpensForALevelWithoutOne) {
  // Even the notice that a feature isn't open yet would be wrong here.
  handIn(features::none);
  EXPECT_FALSE(reads("该功能暂未开放"));
}

}  // namespace
