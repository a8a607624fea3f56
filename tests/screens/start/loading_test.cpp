/*
 * Tests the loading screen alone and on real journeys. The Loading tests push it over a started
 * client and count the calls of its arrive callback, while pass() moves the time on. The others
 * let a client enter the practice world or change maps and watch which screens and layers can be
 * seen on the way.
 */
#include "screens/bag.h"
#include "start_client.h"
#include "world/roles.h"
#include "world/world.h"

namespace {

constexpr Tag percentage = "percentage", tip = "tip";
constexpr int bar = 50878;

class Loading : public StartClient {
 protected:
  // Each call pushes a new screen, but arrivals goes on counting over the whole test.
  void travel(decltype(Journey::kind) kind) {
    PushUI(UI_Loading({.arrive = [this] { ++arrivals; }, .kind = kind}), 999);
  }
  int arrivals = 0;
};

TEST_F(Loading, FillsItsBarInASecondAndArrives) {
  travel(Journey::toOtherMap);
  pass(0.5f);
  EXPECT_EQ(text(percentage), "正在加载50%");
  EXPECT_FALSE(text(tip).empty());
  EXPECT_TRUE(GetVisibleUI_Loading());
  EXPECT_EQ(getLastLoadingTime(), 0);
  EXPECT_TRUE(reads("最新版本"));
  EXPECT_EQ(arrivals, 0);
  // Now 1.1 seconds have passed, just more than the one the bar takes.
  pass(0.6f);
  EXPECT_EQ(arrivals, 1);
  EXPECT_FALSE(GetVisibleUI_Loading());
  EXPECT_EQ(getLastLoadingTime(), 1);
}

TEST_F(Loading, ABurstOfLightOpensTheWorld) {
  travel(Journey::withBurst);
  pass(1.1f);
  EXPECT_EQ(arrivals, 0);
  pass(5);
  EXPECT_EQ(arrivals, 1);

  // Without the opening animation a burst takes no longer than a plain journey. The first arrival
  // still counts, hence two.
  UtiltityTool.openingAnimation = false;
  travel(Journey::withBurst);
  pass(1.1f);
  EXPECT_EQ(arrivals, 2);
}

TEST_F(Loading, WithoutAnAimTheRoadBeginsAnew) {
  PushUI(UI_Loading(Journey{}));
  pass(1.1f);
  EXPECT_TRUE(isOpen("LoginPCTest"));
}

TEST_F(Loading, WhoWaitsForTheWorldReadsIt) {
  travel(Journey::arriving);
  pass(0.3f);
  EXPECT_FALSE(shows(percentage)) << "most servers are faster than that";
  pass(0.3f);
  EXPECT_EQ(text(percentage), "服务器正在准备游戏世界，请稍候…");
  EXPECT_FALSE(text(tip).empty());
  EXPECT_FALSE(shows(bar)) << "nobody knows how long it takes";
}

TEST_F(Loading, ALogoutOnTheWayArrivesNowhere) {
  travel(Journey::plain);
  pass(0.5f);
  loggedInElsewhere();
  EXPECT_TRUE(isOpen("LoginPCTest"));
  // The logout came at half of the second. This message has to outlast the moment at which the bar
  // would have been full.
  PushMsg("又见面了");
  pass(1);
  EXPECT_TRUE(reads("又见面了"));
  EXPECT_EQ(arrivals, 0);
}

TEST_F(Client, TheWayIntoTheWorldIsNeverBlack) {
  visitorComes();
  bool covered = false;
  for (int frames = 0; frames < 600 && !Map_GetNowMapData().MapID; ++frames) {
    pass(0.02f);
    // Until the loading screen first appears, the sign-in may still be seen. From then on either
    // that screen or a map has to be there, for up to 12 seconds (600 frames of 0.02).
    EXPECT_TRUE(GetVisibleUI_Loading() || !covered || Map_GetNowMapData().MapID);
    covered = covered || GetVisibleUI_Loading();
  }
  EXPECT_TRUE(covered);
  pass(0.1f);
  EXPECT_FALSE(GetVisibleUI_Loading());
}

struct Travels : Client {
  Travels() { enterPracticeWorld(); }
};

TEST_F(Travels, ThroughAGateToAnotherMap) {
  EXPECT_FALSE(isOpen("Loading"));
  const Gate gate = nowMap().gates[0];
  const RoleRef<HeroRecord> hero = PlayerPool.getHero();
  hero->runByAStar(gate.SPointX, gate.SPointY);
  soon(60, [&] { return isOpen("Loading"); });
  ASSERT_TRUE(isOpen("Loading"));
  EXPECT_EQ(Map_GetNowMapData().MapID, gate.DstMapID);
  EXPECT_TRUE(G_HudLayer().visible());
  pass(1.1f);
  EXPECT_FALSE(isOpen("Loading"));
  EXPECT_TRUE(G_MsgLayer().visible());

  enterMap(gate.DstMapID, {10, 10});  // another place on the same map
  EXPECT_FALSE(isOpen("Loading"));
}

TEST_F(Travels, WhoReadsAPageIsntDisturbed) {
  PushUI(UI_BagAll());
  pass(1);
  enterMap(1005, {17, 14});
  pass(0.1f);
  EXPECT_FALSE(isOpen("Loading"));
  touch(shown(Tag("close"))->screenPoint(shown(Tag("close"))->centre()));
  EXPECT_FALSE(isOpen("BagAll"));
}

}  // namespace
