/*
 * Checks the talk with a townsman who has no quest for the hero: it leads to his service's screen,
 * opens again when the hero is already beside him, and holds back the main quest until it is
 * closed.
 */
#include "client.h"
#include "screens/gains.h"
#include "state/quests.h"
#include "state/travel.h"

namespace {

TEST_F(Client, TownsfolkWithoutAQuestOfferTheirServices) {
  enterPracticeWorld();
  G_OpenNodeByFunID(features::equipmentEnvoy);
  // The hero may have to walk first, so the window gets up to 20 seconds.
  for (int seconds = 0; seconds < 20 && !isOpen("TownsmanTalk"); ++seconds) pass(1);
  EXPECT_TRUE(reads("重装使者正守着一批神兵"));
  constexpr Tag confirm = "confirm";
  tap(confirm);
  pass(0.5f);
  EXPECT_TRUE(isOpen("EquipEnvoy"));
  EXPECT_FALSE(isOpen("TownsmanTalk"));

  G_OpenNodeByFunID(features::equipmentEnvoy);  // the hero stands beside him now
  pass(1);
  EXPECT_TRUE(isOpen("TownsmanTalk"));
}

TEST_F(Client, TheMainQuestWaitsWhileATownsmanOffersSomething) {
  enterPracticeWorld();
  G_OpenNodeByFunID(features::equipmentEnvoy);
  for (int seconds = 0; seconds < 20 && !isOpen("TownsmanTalk"); ++seconds) pass(1);
  MissionInfo->goesOnByItself = true;
  MissionInfo->RefreshAutoMission();
  pass(2);
  EXPECT_FALSE(roadAhead());
  findScreen("TownsmanTalk")->close();
  pass(1);
  EXPECT_TRUE(roadAhead());
}

}  // namespace
