// What a player sees when the game server is gone, or doesn't want him any more.
#include "base/connection.h"
#include "base/roles.h"
#include "client.h"
#include "state/session.h"

namespace {

class EndOfConnection : public Client {
 protected:
  EndOfConnection() { enterPracticeWorld(); }

  // As when the cable is pulled.
  void breakOff(const std::string& address) {
    stopConnection();
    DoLoginGame({address, 7000});  // where the client looks for the server from now on
    stopConnection();
    connectionLost();
  }
};

TEST_F(EndOfConnection, TheHeroGoesOnOnceTheServerIsBack) {
  breakOff("practice");
  EXPECT_TRUE(reads("网络已断开"));
  pass(0.2f);
  EXPECT_TRUE(reads("网络已连接"));
  pass(8);
  EXPECT_FALSE(isOpen("CkeckAgain"));
  ASSERT_TRUE(PlayerPool.getHero());
  EXPECT_EQ(Map_GetNowMapData().MapName, "主城");
}

TEST_F(EndOfConnection, WhoWaitsInVainSignsInAnew) {
  constexpr int signIn = 45375;
  breakOff("127.0.0.1");  // nobody listens there
  pass(9.5f);
  EXPECT_FALSE(shows(signIn));
  pass(1);
  EXPECT_TRUE(reads("重新登录(20)"));
  EXPECT_TRUE(shows(signIn));
  pass(20);
  EXPECT_TRUE(isOpen("LoginPCTest"));

  enterPracticeWorld();
  breakOff("127.0.0.1");
  pass(11);
  tap(signIn);
  EXPECT_TRUE(isOpen("LoginPCTest"));
}

TEST_F(EndOfConnection, ABanTellsHowLongItLasts) {
  const struct {
    int type, seconds;
    const char* length;
  } cases[] = {{1, 90, "导致您被永久封号"}, {2, 90, "封号2分"}, {2, 3600, "封号1时0分"},
               {2, 90'061, "封号1天1时2分"}, {2, 0, "封号0分"}};
  for (const auto& [type, seconds, length] : cases) {
    accountBanned(type, seconds);
    EXPECT_TRUE(reads(length)) << length;
    tap("确定");
    EXPECT_TRUE(isOpen("LoginPCTest"));
    EXPECT_FALSE(PlayerPool.getHero());
  }
}

}  // namespace
