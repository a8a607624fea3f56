/*
 * Tests that a logout leads back to the sign-in from wherever the player is, and that nothing of
 * the old session comes after him. The fixture logs in to the practice world without the sign-in
 * screen and answers the wish for a character by itself. The tests then log out at various
 * moments, look at what is left and often enter again to see that a new session starts clean.
 */
#include "client.h"
#include "login_events.h"
#include "screens/quests.h"
#include "screens/start.h"
#include "state/chat.h"
#include "world/map.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// A player who logs in to the practice world as fast as possible.
class Logout : public Client {
 protected:
  Logout() {
    LOGIN_DATA.address = "practice";
    signIn(typedAccount("甲"));
  }

  // Goes through the slots of the known screens and skips the empty ones, so the result names just
  // what is open.
  static std::vector<std::string> openScreens() {
    std::vector<std::string> open;
    for (const SlotBase* screen : screens())
      if (*screen) open.push_back(screen->name());
    return open;
  }
  static void expectSignInOnly() {
    EXPECT_THAT(openScreens(), ElementsAre("LoginPCTest"));
    EXPECT_EQ(G_UILayer().children().size(), 1u);
    EXPECT_THAT(PlayerPool.playerList, IsEmpty());
    EXPECT_EQ(Map_GetNowMapData().MapID, 0);
    EXPECT_EQ(LOGIN_DATA.szName, "");
  }

  LoginEvents events;
  // Creates a character as soon as the server wants one, so that no test has to fill in a form.
  const Listening creating = characterWanted.listen([] { SendMsg_1_9("A" + std::to_string(LOGIN_DATA.server), 0, 0, 0); });
};

TEST_F(Logout, LeadsBackFromAnywhereAndStaysThere) {
  // Takes the first 20 frames one by one, then every 20th up to 380, so that the logout hits many
  // different stages of the login.
  for (int frames = 0; frames < 400; frames += frames < 20 ? 1 : 20) {
    DoLoginGame("甲", frames);
    for (int frame = 0; frame < frames; ++frame) passFrame(1 / 60.f);
    // The second logout finds nobody logged in and must change nothing.
    for (int time = 0; time < 2; ++time) {
      g_LogOutGame();
      expectSignInOnly();
    }
    // Replies and timers of the abandoned login have time to arrive here. None may open a screen.
    pass(3);
    expectSignInOnly();
  }
  DoLoginGame();
  pass(8);
  EXPECT_TRUE(PlayerPool.getHero());
}

TEST_F(Logout, EndsWhatIsClaimedByItself) {
  enterPracticeWorld();
  setRingClaim(3);
  EXPECT_EQ(ringClaim(), 3);
  g_LogOutGame();
  enterPracticeWorld();
  EXPECT_EQ(ringClaim(), 0);
}

TEST_F(Logout, NobodyGoesOnWithTheChoicesOfAnother) {
  // Opens a screen anew and returns the picture with this mark, or null if there is none.
  // ItemUseTips lacks its mark until it is ticked, while Bless changes the path of its picture.
  const auto chosen = [this](const char* screen, Tag mark) {
    PushUI(findScreen(screen)->openSample());
    pass(0.3f);
    return dynamic_cast<Image*>(shown(mark).get());
  };
  enterPracticeWorld();
  ASSERT_FALSE(chosen("ItemUseTips", "ticked"));
  tap(Tag("silence"));
  EXPECT_TRUE(shows("ticked"));
  const std::string unticked = chosen("Bless", "automatic")->path();
  tap(Tag("automatic"));
  EXPECT_NE(dynamic_cast<Image&>(*shown("automatic")).path(), unticked);
  g_LogOutGame();
  enterPracticeWorld();
  EXPECT_FALSE(chosen("ItemUseTips", "ticked"));
  EXPECT_EQ(chosen("Bless", "automatic")->path(), unticked);
}

TEST_F(Logout, LeavesNoBarrageOverTheSignIn) {
  enterPracticeWorld();
  chatReceived({.btChatType = chatTypes::screen, .szChatMsg = "全体集合"});
  pass(2);
  EXPECT_TRUE(reads("全体集合"));
  g_LogOutGame();
  EXPECT_FALSE(reads("全体集合"));
}

TEST_F(Logout, CanComeFromAnyHandler) {
  int after = 0;
  // The first handler logs out in the middle of the event. The second still has to be called, and
  // just once.
  const Listening handlers[] = {worldOpen.listen(g_LogOutGame), worldOpen.listen([&] { ++after; })};
  DoLoginGame("甲", 1);
  pass(3);
  EXPECT_EQ(after, 1);
  expectSignInOnly();
}

TEST_F(Logout, AnotherServerIsEnteredWithoutTheSignIn) {
  DoLoginGame("甲", 1);
  pass(8);
  ASSERT_TRUE(PlayerPool.getHero());
  g_SkipServer("practice", 7000);
  EXPECT_THAT(openScreens(), ElementsAre("ToOtherServer"));
  pass(8);
  EXPECT_TRUE(PlayerPool.getHero());

  // Without a port the way leads over the sign-in screen, but the player still gets into the world
  // by himself.
  g_SkipServer("practice");
  expectSignInOnly();
  pass(8);
  EXPECT_TRUE(PlayerPool.getHero());

  signIn({"甲", "", ""});  // which a server refuses
  g_SkipServer("practice", 7000);
  pass(1);
  expectSignInOnly();
}

}  // namespace
