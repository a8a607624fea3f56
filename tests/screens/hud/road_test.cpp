// What the HUD shows and offers about the hero's ways, mounts and modes.
#include "client.h"
#include "screens/hud.h"
#include "screens/kit/slots.h"
#include "state/fighting.h"
#include "state/travel.h"
#include "world/roles.h"

namespace {

constexpr Tag shoe = "shoe", pkButton = "pk mode";
constexpr int letters = 17318;

class Ways : public Client {
 protected:
  Ways() { enterPracticeWorld(); }
};

TEST_F(Ways, AShoeFliesTheHeroToTheEndOfHisRoad) {
  constexpr int trainer = 52201;
  EXPECT_FALSE(shows(shoe));
  // The walk to the trainer is what brings up the shoe; it goes again once he has arrived and the
  // panel is open.
  g_FindNPCandOpenPanel(trainer);
  pass(1);
  EXPECT_TRUE(reads("自动寻路中"));
  tap(shoe);
  pass(0.5f);
  EXPECT_EQ(Map_GetNowMapData().MapName, "演武场");
  arrive();
  pass(0.3f);
  EXPECT_TRUE(isOpen("MissionNPC"));
  EXPECT_FALSE(shows(shoe));
  EXPECT_FALSE(reads("自动寻路中"));
  // With the road behind him, the line about his way is gone and the one about automatic fighting
  // can appear.
  setAutoFight(true);
  pass(0.3f);
  EXPECT_TRUE(reads("自动战斗中"));
}

TEST_F(Ways, ThePlayerChoosesWhomHeMayHarm) {
  tap(pkButton);
  pass(0.5f);
  tap("只对灰名和红名玩家造成伤害");
  pass(0.6f);
  EXPECT_TRUE(reads("切换为善恶模式"));
  EXPECT_EQ(PlayerPool.getHero()->pkMode, 1);
  EXPECT_FALSE(isOpen("PkMode"));
}

TEST_F(Ways, RageLightsItsCells) {
  const std::vector<Tag> cells = inRow("rage", 10);
  // A cell lights once the rage exceeds its ten: 10 lights none, 11 one and 40 only three. The
  // full 100 is the exception and lights all ten.
  for (const auto& [rage, lit] : {std::pair(10, 0), {11, 1}, {40, 3}, {99, 9}, {100, 10}}) {
    PlayerPool.getHero()->Anger = rage;
    heroChanged();
    EXPECT_EQ(std::ranges::count_if(cells, [this](int cell) { return shows(cell); }), lit) << rage;
  }
}

TEST_F(Ways, WhatWaitsForThePlayerHasAnIcon) {
  constexpr int friends = 51222;
  EXPECT_TRUE(shows(letters));
  // A single icon stands in the middle of its row, so its x also tells where the middle one of
  // three belongs.
  const float alone = shown(letters)->position().x;
  g_UpdateShortcutNum(Shortcut::friendRequests, 12);
  g_UpdateShortcutNum(Shortcut::team, 1);
  EXPECT_TRUE(shows(friends));
  EXPECT_TRUE(reads("N"));
  EXPECT_FLOAT_EQ(shown(friends)->position().x, alone);  // the icon is in the middle of three
  // A count of zero takes the icon away again.
  g_UpdateShortcutNum(Shortcut::friendRequests, 0);
  g_UpdateShortcutNum(Shortcut::team, 0);
  EXPECT_FALSE(shows(friends));
  tap(letters);
  EXPECT_TRUE(isOpen("mailMain"));
}

}  // namespace
