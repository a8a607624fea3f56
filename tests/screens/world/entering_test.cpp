// Which windows stay open when the hero comes to another map.
#include "client.h"
#include "screens/items.h"
#include "state/floor_instances.h"
#include "world/world.h"

namespace {

struct Entering : Client {
  Entering() { enterPracticeWorld(); }
};

TEST_F(Entering, NothingLiesOverAFightWhoseTimeRuns) {
  // Opened directly, without their usual way, to have several windows lying there when the
  // instance begins.
  for (const char* screen : {"BossMain_Enter", "DailyMission"}) PushUI(findScreen(screen)->openSample());
  PushUI(UI_BagItem_GainAll(801013));
  send_msg_20_3(IST_SKY);
  pass(2);
  EXPECT_TRUE(isOpen("FBClass_Inside"));
  EXPECT_TRUE(G_HudLayer().visible());
  // Looks at windows directly on the UI layer. The HUD and the window of the instance may stay.
  for (const SlotBase* screen : screens()) EXPECT_FALSE(*screen && screen->root()->parent() == &G_UILayer()) << screen->name();
}

TEST_F(Entering, OnTheRoadThePlayerGoesOnReading) {
  constexpr int suburb = 1005;
  PushUI(findScreen("DailyMission")->openSample());
  // An ordinary map has no running time, so the window survives the change.
  enterMap(suburb, {17, 3});
  EXPECT_TRUE(isOpen("DailyMission"));
}

}  // namespace
