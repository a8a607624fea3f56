#include "base/notices.h"
#include "base/screen.h"
#include "engine/sound.h"
#include "screens/dialogs.h"
#include "screens/start.h"
#include "screens/start/backdrop.h"
#include "state/per_sign_in.h"
#include "world/map.h"
#include "world/world.h"

namespace {

bool isInWorld() { return PlayerPool.getHero() && Map_GetNowMapData().MapID; }

// The run time until which the client tries to return to the world after a lost connection.
PerSignIn<double> expectedUntil;

// Ends the connection and resets the client. The connection ends first, so that nothing more arrives or is sent. The character's
// records are reset after the screens have closed, since screens still use them as they close.
void endAll() {
  if (isInWorld()) *expectedUntil = runTime() + reconnectPatience;
  leaveGame();
  for (SlotBase* screen : screens()) screen->close();
  G_NoticeLayer().removeChildren();
  const std::vector<Held<Node>> floating = G_MsgLayer().children();
  for (const Held<Node>& node : floating)
    if (node->name != "message") node->remove();  // a message may say why the connection has ended
  endLogin();
  MapCls();
  PlayerPool.removeAllPlayer(false);
  PlayerPool.heroId = 0;
  setLocalDataOwner(0);
  LOGIN_DATA.szName.clear();
}

void logOutWith(const char* notice) {
  g_LogOutGame();
  PushUI(UI_CommonTipBox3(notice), 1001);
}
const Listening replaced = loggedInElsewhere.listen([] { logOutWith("您的账号已在其他地方登录"); });

// The screen while the client connects to another game server.
class ToOtherServer : public SignInPage {
 public:
  ToOtherServer() : SignInPage("游戏登陆") {
    picture("painting", "res/UIEditor/Ostrel/chuangjue/loadingtu.jpg");
    hide({"logo", "side buttons", "main buttons", "legal", "progress"});
    show({"loading"});
    write("tip", "正在连接服务器，请稍候");
  }
};
Slot<ToOtherServer> onTheWay;

// Waits for the game server if the hero was in the world, also if the connection breaks again on the way back. Returns false if
// there is nothing to wait for.
bool awaitServer() {
  if (isInWorld()) {
    PushUI(UI_CkeckAgain(), 1001);
    return true;
  }
  const int seconds = static_cast<int>(*expectedUntil - runTime());
  if (seconds <= 0) return false;
  endAll();
  PushUI(onTheWay.open());
  PushUI(UI_CkeckAgain(seconds), 1001);
  return true;
}
const Listening lost = connectionLost.listen([] {
  if (!awaitServer()) logOutWith("与服务器的连接已断开，请重新登录");
});

// After a failed match on another server, the hero returns to his own one, where this message tells the player why.
PerSignIn<std::optional<int>> whyHome;
void goHome(int why) {
  *whyHome = why;
  g_SkipServer(LOGIN_DATA.address, LOGIN_DATA.port);
}
const Listening refused = loginRefused.listen([](int message) {
  if (!onTheWay) return PushMsg(message);
  if (isAwayFromHome()) return goHome(message);
  if (message == unreachable && awaitServer()) return;
  g_LogOutGame();
  PushMsg(message);
});
const Listening atHome = worldEntered.listen([] {
  if (*whyHome) PushMsg(*std::exchange(*whyHome, std::nullopt));
});

}  // namespace

void g_LogOutGame() {
  endAll();
  stopMusic();
  signInBegins();
  PushUI(UI_LoginPCTest());
}

void g_SkipServer(const std::string& address, int port) {
  if (address.empty() || port == 0) {
    g_LogOutGame();
    DoLoginGame();
  } else {
    serverChanges();
    endAll();
    PushUI(onTheWay.open());
    DoLoginGame({address, port});
  }
}

bool isAwayFromHome() {
  const GameServer& last = lastGameServer();
  return last.address != LOGIN_DATA.address || last.port != LOGIN_DATA.port;
}

void stopAwaitingServer() {
  if (isAwayFromHome()) goHome(unreachable);
  else g_LogOutGame();
}
